package android.content.res;

public class Resources {
    public int getIdentifier(String name, String type, String owner) {
        return name.equals("icon_0") ? 100 : 0;
    }
}
