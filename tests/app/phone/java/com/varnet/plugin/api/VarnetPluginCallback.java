package com.varnet.plugin.api;

public interface VarnetPluginCallback {
    void onVtEvent(String event);

    void onSocialEvent(String event);
}
