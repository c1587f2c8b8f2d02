package android.app;

import android.content.Context;
import android.content.pm.PackageManager;
import android.os.Bundle;
import android.view.MotionEvent;
import java.util.HashSet;
import java.util.Set;

/** The player says yes to whatever is asked, after a moment. */
public class Activity extends Context {
    private final Set<String> granted = new HashSet<>();

    protected void onCreate(Bundle state) {}

    protected void onResume() {}

    protected void onPause() {}

    public boolean dispatchTouchEvent(MotionEvent touch) {
        return true;
    }

    public void onRequestPermissionsResult(int request, String[] permissions, int[] results) {}

    public synchronized int checkSelfPermission(String permission) {
        return granted.contains(permission) ? PackageManager.PERMISSION_GRANTED : PackageManager.PERMISSION_DENIED;
    }

    public void requestPermissions(String[] permissions, int request) {
        synchronized (this) {
            granted.add(permissions[0]);
        }
        onRequestPermissionsResult(request, permissions, new int[] {PackageManager.PERMISSION_GRANTED});
    }

    public boolean shouldShowRequestPermissionRationale(String permission) {
        return true;
    }

    public void runOnUiThread(Runnable action) {
        new Thread(action).start();
    }
}
