package android.os;

import java.util.HashMap;

public class PersistableBundle {
    private final HashMap<String, String> texts = new HashMap<>();

    public void putString(String key, String value) {
        texts.put(key, value);
    }

    public String getString(String key) {
        return texts.get(key);
    }
}
