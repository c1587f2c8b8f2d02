package android.app.job;

import java.util.ArrayList;
import java.util.List;

public class JobScheduler {
    public static final JobScheduler ONE = new JobScheduler();
    private final List<JobInfo> jobs = new ArrayList<>();

    public int schedule(JobInfo job) {
        jobs.add(job);
        return 1;
    }

    public List<JobInfo> getAllPendingJobs() {
        return new ArrayList<>(jobs);
    }

    public void cancel(int id) {
        jobs.removeIf(job -> job.id == id);
    }

    /** What comes until then comes now. */
    public void pass(int minutes) throws Exception {
        for (JobInfo job : getAllPendingJobs()) {
            if (job.latency > minutes * 60_000L) continue;
            cancel(job.id);
            Object service = Class.forName(job.service.getClassName()).getDeclaredConstructor().newInstance();
            ((JobService) service).onStartJob(new JobParameters(job));
        }
    }
}
