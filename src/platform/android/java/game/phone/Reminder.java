package game.phone;

import android.app.Notification;
import android.app.NotificationManager;
import android.app.PendingIntent;
import android.app.job.JobParameters;
import android.app.job.JobService;
import android.content.Intent;
import android.graphics.drawable.Icon;
import android.os.PersistableBundle;

/** Shows one of the Reminders when its time has come. Who plays needs none. */
public final class Reminder extends JobService {
    @Override
    public boolean onStartJob(JobParameters job) {
        if (HostActivityProvider.isInForeground) return false;
        PersistableBundle content = job.getExtras();
        String text = content.getString("text");
        Intent opening = new Intent(this, HostActivityProvider.class);
        Notification.Builder notification = new Notification.Builder(this, content.getString("channel"))
                .setContentTitle(content.getString("title"))
                .setContentText(text)
                .setStyle(new Notification.BigTextStyle().bigText(text))
                .setContentIntent(PendingIntent.getActivity(this, 0, opening, PendingIntent.FLAG_IMMUTABLE))
                .setAutoCancel(true);
        int smallIcon = find(content.getString("smallIcon")), largeIcon = find(content.getString("largeIcon"));
        if (smallIcon != 0) notification.setSmallIcon(smallIcon);
        if (largeIcon != 0) notification.setLargeIcon(Icon.createWithResource(this, largeIcon));
        getSystemService(NotificationManager.class).notify(job.getJobId(), notification.build());
        return false;
    }

    private int find(String icon) {
        return icon.isEmpty() ? 0 : getResources().getIdentifier(icon, "drawable", getPackageName());
    }

    @Override
    public boolean onStopJob(JobParameters job) {
        return false;
    }
}
