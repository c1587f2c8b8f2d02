package com.varnet.games;

public interface Callback {
    void onResult(Object result);
}
