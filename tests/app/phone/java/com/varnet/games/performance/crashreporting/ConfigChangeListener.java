package com.varnet.games.performance.crashreporting;

public interface ConfigChangeListener {
    void onConfigChanged(Object config);
}
