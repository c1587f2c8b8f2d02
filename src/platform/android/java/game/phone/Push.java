package game.phone;

import android.app.Activity;
import com.google.android.gms.common.GoogleApiAvailability;
import com.google.firebase.messaging.FirebaseMessaging;

/** Messages that are sent to this phone. */
public final class Push {
    public interface Listener {
        /** 0 when there can be messages; else why not. */
        void onStarted(int status);

        void onToken(String token);

        void onMessage(String sender);
    }

    private static volatile Listener listener;

    public void start(Listener newListener) {
        listener = newListener;
        Activity activity = HostActivityProvider.currentActivity;
        GoogleApiAvailability services = GoogleApiAvailability.getInstance();
        activity.runOnUiThread(() -> services.makeGooglePlayServicesAvailable(activity).addOnCompleteListener(made -> {
            int status = made.isSuccessful() ? 0 : services.isGooglePlayServicesAvailable(activity);
            newListener.onStarted(made.isSuccessful() || status != 0 ? status : -1);
            if (!made.isSuccessful()) return;
            FirebaseMessaging.getInstance().getToken().addOnCompleteListener(token -> {
                if (token.isSuccessful()) onNewToken(token.getResult());
            });
        }));
    }

    public void stop() {
        listener = null;
    }

    static void onNewToken(String token) {
        Listener now = listener;
        if (now != null) now.onToken(token);
    }

    static void onMessageReceived(String sender) {
        Listener now = listener;
        if (now != null) now.onMessage(sender);
    }
}
