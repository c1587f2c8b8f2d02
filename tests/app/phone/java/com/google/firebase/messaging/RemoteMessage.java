package com.google.firebase.messaging;

public class RemoteMessage {
    public String getFrom() {
        return "the conductor";
    }
}
