package com.google.android.gms.common;

import android.app.Activity;
import android.content.Context;
import com.google.android.gms.tasks.Task;

public class GoogleApiAvailability {
    public static GoogleApiAvailability getInstance() {
        return new GoogleApiAvailability();
    }

    public Task<Void> makeGooglePlayServicesAvailable(Activity activity) {
        return new Task<>(null);
    }

    public int isGooglePlayServicesAvailable(Context context) {
        return 0;
    }
}
