package game.phone;

import android.app.Activity;
import android.content.pm.PackageManager;
import android.os.Build;

/** What the player lets the game do. One question at a time. */
public final class Permissions {
    static final int REQUEST = 7301;
    private static final int NOT_REQUESTED = 0, ALLOWED = 1, DENIED = 2, DENIED_DONT_ASK_AGAIN = 3, PENDING = 4;
    private static volatile int status = NOT_REQUESTED;

    public boolean isGranted(String permission) {
        // Older phones do not know this one, and do not ask.
        boolean isNew = permission.equals("android.permission.POST_NOTIFICATIONS");
        if (isNew && Build.VERSION.SDK_INT < 33) return true;
        Activity activity = HostActivityProvider.currentActivity;
        return activity.checkSelfPermission(permission) == PackageManager.PERMISSION_GRANTED;
    }

    public void request(String permission) {
        status = PENDING;
        Activity activity = HostActivityProvider.currentActivity;
        activity.runOnUiThread(() -> activity.requestPermissions(new String[] {permission}, REQUEST));
    }

    /** Of the latest question. */
    public int status() {
        return status;
    }

    /** Without results when the question was interrupted. */
    static void answer(String[] permissions, int[] results) {
        if (results.length > 0 && results[0] == PackageManager.PERMISSION_GRANTED) {
            status = ALLOWED;
        } else {
            boolean canAskAgain = results.length == 0
                    || HostActivityProvider.currentActivity.shouldShowRequestPermissionRationale(permissions[0]);
            status = canAskAgain ? DENIED : DENIED_DONT_ASK_AGAIN;
        }
    }
}
