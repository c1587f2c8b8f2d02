package game.phone;

import android.view.MotionEvent;

/** What the system does with the game's window. */
public class Launcher {
    private final HostActivityProvider window = new HostActivityProvider();

    public void open() {
        window.onCreate(null);
        window.onResume();
    }

    public void takeFinger() {
        window.dispatchTouchEvent(new MotionEvent());
    }

    public void leave() {
        window.onPause();
    }
}
