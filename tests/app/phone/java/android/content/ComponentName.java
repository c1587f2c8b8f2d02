package android.content;

public class ComponentName {
    private final Class<?> type;

    public ComponentName(Context context, Class<?> type) {
        this.type = type;
    }

    public String getClassName() {
        return type.getName();
    }
}
