package android.view;

/** The phone takes a finger away, for a gesture of its own or a call. */
public final class MotionEvent {
    public static final int ACTION_CANCEL = 3, FLAG_CANCELED = 0x20;

    public int getActionMasked() {
        return ACTION_CANCEL;
    }

    public int getFlags() {
        return 0;
    }
}
