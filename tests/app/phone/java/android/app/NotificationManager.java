package android.app;

import java.util.ArrayList;
import java.util.HashSet;
import java.util.List;
import java.util.Set;

public class NotificationManager {
    public static final int IMPORTANCE_DEFAULT = 3;
    public static final NotificationManager ONE = new NotificationManager();

    public final List<String> shown = new ArrayList<>();
    private final Set<String> channels = new HashSet<>();

    public void createNotificationChannel(NotificationChannel channel) {
        channels.add(channel.id);
    }

    public void notify(int id, Notification notification) {
        if (channels.contains(notification.channel)) shown.add(notification.toString());
    }

    public void cancelAll() {
        shown.clear();
    }
}
