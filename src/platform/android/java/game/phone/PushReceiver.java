package game.phone;

import com.google.firebase.messaging.FirebaseMessagingService;
import com.google.firebase.messaging.RemoteMessage;

/** What the system starts when there is something for Push. */
public final class PushReceiver extends FirebaseMessagingService {
    @Override
    public void onNewToken(String token) {
        Push.onNewToken(token);
    }

    @Override
    public void onMessageReceived(RemoteMessage message) {
        Push.onMessageReceived(message.getFrom());
    }
}
