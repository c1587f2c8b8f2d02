package android.content;

import android.app.NotificationManager;
import android.app.job.JobScheduler;
import android.content.res.Resources;

public class Context {
    public Context getApplicationContext() {
        return this;
    }

    public <T> T getSystemService(Class<T> type) {
        return type.cast(type == JobScheduler.class ? JobScheduler.ONE : NotificationManager.ONE);
    }

    public Resources getResources() {
        return new Resources();
    }

    public String getPackageName() {
        return "game.phone";
    }
}
