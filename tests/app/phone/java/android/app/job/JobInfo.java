package android.app.job;

import android.content.ComponentName;
import android.os.PersistableBundle;

public class JobInfo {
    int id;
    ComponentName service;
    PersistableBundle extras;
    public long latency;

    public int getId() {
        return id;
    }

    public ComponentName getService() {
        return service;
    }

    public static class Builder {
        private final JobInfo made = new JobInfo();

        public Builder(int id, ComponentName service) {
            made.id = id;
            made.service = service;
        }

        public Builder setMinimumLatency(long milliseconds) {
            made.latency = milliseconds;
            return this;
        }

        public Builder setPersisted(boolean isPersisted) {
            return this;
        }

        public Builder setExtras(PersistableBundle extras) {
            made.extras = extras;
            return this;
        }

        public JobInfo build() {
            return made;
        }
    }
}
