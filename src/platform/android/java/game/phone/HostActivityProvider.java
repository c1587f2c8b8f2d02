package game.phone;

import android.app.Activity;
import android.os.Bundle;
import android.view.MotionEvent;
import org.libsdl.app.SDLActivity;

/** The game's window on a phone. */
public class HostActivityProvider extends SDLActivity {
    public static volatile Activity currentActivity;
    static volatile boolean isInForeground;

    @Override
    protected String[] getLibraries() {
        return new String[] {"SDL2", "game"};
    }

    @Override
    protected void onCreate(Bundle state) {
        // The game may ask for it as soon as it is loaded.
        currentActivity = this;
        super.onCreate(state);
    }

    @Override
    protected void onResume() {
        super.onResume();
        isInForeground = true;
    }

    @Override
    protected void onPause() {
        isInForeground = false;
        super.onPause();
    }

    @Override
    public boolean dispatchTouchEvent(MotionEvent touch) {
        boolean isPalm = (touch.getFlags() & MotionEvent.FLAG_CANCELED) != 0;
        if (isPalm || touch.getActionMasked() == MotionEvent.ACTION_CANCEL) Bridge.cancelTouches();
        return super.dispatchTouchEvent(touch);
    }

    @Override
    public void onRequestPermissionsResult(int request, String[] permissions, int[] results) {
        super.onRequestPermissionsResult(request, permissions, results);
        if (request == Permissions.REQUEST) Permissions.answer(permissions, results);
    }
}
