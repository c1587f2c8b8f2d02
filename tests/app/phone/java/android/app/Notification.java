package android.app;

import android.content.Context;
import android.graphics.drawable.Icon;

public class Notification {
    String channel, title, text;
    int icon;

    @Override
    public String toString() {
        return title + ": " + text + " (" + icon + ")";
    }

    public static class BigTextStyle {
        public BigTextStyle bigText(CharSequence text) {
            return this;
        }
    }

    public static class Builder {
        private final Notification made = new Notification();

        public Builder(Context context, String channel) {
            made.channel = channel;
        }

        public Builder setContentTitle(CharSequence title) {
            made.title = title.toString();
            return this;
        }

        public Builder setContentText(CharSequence text) {
            made.text = text.toString();
            return this;
        }

        public Builder setStyle(BigTextStyle style) {
            return this;
        }

        public Builder setContentIntent(PendingIntent intent) {
            return this;
        }

        public Builder setAutoCancel(boolean isOn) {
            return this;
        }

        public Builder setSmallIcon(int icon) {
            made.icon = icon;
            return this;
        }

        public Builder setLargeIcon(Icon icon) {
            return this;
        }

        public Notification build() {
            return made;
        }
    }
}
