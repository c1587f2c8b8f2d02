package com.varnet.plugin.api;

import android.app.Activity;
import android.content.Context;
import com.varnet.games.Callback;
import com.varnet.games.performance.crashreporting.ConfigChangeListener;
import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;

/** A games platform in memory, as far as the game asks it while it starts. Answers on threads of its own. */
public class VtPluginSdk {
    public static VtPluginSdk one;
    public final Map<String, String> blobs = new ConcurrentHashMap<>();
    public final List<String> events = new ArrayList<>();
    public String token;
    private boolean isReady;

    public static class Result {
        public Failure error;
        public Object data;
    }

    public static class Failure {
        public int code;
        public String message;
    }

    public static class Player {
        public String playerId = "p-1";

        public String getPlayerId() {
            return playerId;
        }

        public String getHandle() {
            return "mia 🚂";
        }

        public String getPreferredLanguage() {
            return "de_DE";
        }
    }

    public static class Container {
        public String base64String;
    }

    public static class Blob {
        public Object conflict;
        public Container blobContainer;
    }

    public static class Config {
        public String projectId = "trains", playerId = "p-1", applicationId = "stations", applicationVersion = "1";
        public String applicationBuildVersion = "2", deviceModel = "desk", deviceOSVersion = "14";
        public boolean applicationIsInForeground = true;
    }

    private static Result success(Object data) {
        Result result = new Result();
        result.data = data;
        return result;
    }

    private static void answer(Callback callback, Object data) {
        new Thread(() -> callback.onResult(success(data))).start();
    }

    public void init(Context application) {
        isReady = application != null;
        one = this;
    }

    public void registerVarnetCallback(VarnetPluginCallback callback) {}

    public String getVtgSdkVersion() {
        return isReady ? "7.1" : "not ready";
    }

    public String getVtgSymbolicationId() {
        return "s-1";
    }

    public Config getCrashReporterConfig() {
        return new Config();
    }

    public void registerCrashReporterConfigChangeListener(ConfigChangeListener listener) {
        new Thread(() -> listener.onConfigChanged(new Config())).start();
    }

    public void requestPlayerAccess(Callback callback) {
        answer(callback, new Player());
    }

    public Result getCurrentProfile() {
        return success(new Player());
    }

    public void getPlayerAuthorizationCode(Callback callback) {
        answer(callback, "code-1");
    }

    public void showVarnetAccessButton(Activity activity) {}

    public void hideVarnetAccessButton(Activity activity) {}

    public void getBlobs(Callback callback) {
        answer(callback, new ArrayList<>(blobs.keySet()));
    }

    public void readBlob(String name, Callback callback) {
        Blob blob = new Blob();
        blob.blobContainer = new Container();
        blob.blobContainer.base64String = blobs.get(name);
        if (blob.blobContainer.base64String != null) {
            answer(callback, blob);
            return;
        }
        Result result = new Result();
        result.error = new Failure();
        result.error.code = -1001;
        result.error.message = "No blob \"" + name + "\"";
        callback.onResult(result);
    }

    public void writeBlob(String name, String blob, Callback callback) {
        blobs.put(name, blob);
        answer(callback, new Blob());
    }

    public void deleteBlob(String name, Callback callback) {
        blobs.remove(name);
        answer(callback, new Blob());
    }

    public void sendCLEvent(String name, String body) {
        events.add(name + body);
    }

    public void registerMessagingToken(String newToken) {
        token = newToken;
    }
}
