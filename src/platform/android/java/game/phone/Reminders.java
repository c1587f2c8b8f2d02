package game.phone;

import android.app.Activity;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.app.job.JobInfo;
import android.app.job.JobScheduler;
import android.content.ComponentName;
import android.os.PersistableBundle;

/** Notifications that come later, also when the game is closed by then or the phone was started anew. */
public final class Reminders {
    private final Activity activity = HostActivityProvider.currentActivity;
    private final NotificationManager shown = activity.getSystemService(NotificationManager.class);
    private final JobScheduler planned = activity.getSystemService(JobScheduler.class);

    public void createChannel(String id, String name, String description) {
        NotificationChannel channel = new NotificationChannel(id, name, NotificationManager.IMPORTANCE_DEFAULT);
        channel.setDescription(description);
        shown.createNotificationChannel(channel);
    }

    /** Icons are drawables of the package; without a name there is none. */
    public void schedule(String channel, String title, String text, int minutes, String smallIcon, String largeIcon) {
        PersistableBundle content = new PersistableBundle();
        content.putString("channel", channel);
        content.putString("title", title);
        content.putString("text", text);
        content.putString("smallIcon", smallIcon);
        content.putString("largeIcon", largeIcon);
        int id = 1;
        for (JobInfo job : planned.getAllPendingJobs()) id = Math.max(id, job.getId() + 1);
        planned.schedule(new JobInfo.Builder(id, new ComponentName(activity, Reminder.class))
                .setMinimumLatency(minutes * 60_000L)
                .setPersisted(true)
                .setExtras(content)
                .build());
    }

    /** Other parts of the package have jobs, too. */
    public void clear() {
        for (JobInfo job : planned.getAllPendingJobs()) {
            if (job.getService().getClassName().equals(Reminder.class.getName())) planned.cancel(job.getId());
        }
        shown.cancelAll();
    }
}
