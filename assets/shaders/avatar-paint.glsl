// Greys take the colours of a paint, from dark to light; every other colour stays as it is drawn. The paints lie under
// each other in _PaintsTex, the first row being greys. The blue of the vertices says which one: 255 is the first row,
// 254 the second, and so on.

struct Ink {
    vec3 Color;
    float Light, Strength;  // strength: how far it is from grey
};

Ink At(vec2 place, Ink outside) {
    vec4 texel = texture(_MainTex, place);
    if (texel.a < 0.5) return outside;
    vec3 color = texel.rgb / texel.a;
    float most = max(color.r, max(color.g, color.b));
    return Ink(color, most, most - min(color.r, min(color.g, color.b)));
}

vec3 Painted(float light) {
    float rows = float(textureSize(_PaintsTex, 0).y), row = round((1.0 - colorAsGiven.b) * 255.0);
    return textureLod(_PaintsTex, vec2((light * 255.0 + 0.5) / 256.0, (row + 0.5) / rows), 0.0).rgb;
}

vec4 Shade() {
    vec4 texel = texture(_MainTex, uv);
    vec3 color = texel.rgb / max(texel.a, 0.002);
    float most = max(color.r, max(color.g, color.b));
    Ink here = Ink(color, most, most - min(color.r, min(color.g, color.b)));

    // On an edge between the two, grey has thinned the colour. What lies on both sides says what they were.
    Ink grey = here, strong = here;
    vec2 step = 1.5 / vec2(textureSize(_MainTex, 0));
    for (int i = 0; i < 4; ++i) {
        vec2 side = i < 2 ? vec2(float(i * 2 - 1), 0.0) : vec2(0.0, float(i * 2 - 5));
        Ink other = At(uv + side * step, here);
        if (other.Strength < grey.Strength) grey = other;
        if (other.Strength > strong.Strength) strong = other;
    }
    bool isEdge = grey.Strength < 0.03 && here.Strength > 0.03 && strong.Strength > here.Strength * 1.1;
    vec3 shown = isEdge ? mix(Painted(grey.Light), strong.Color, here.Strength / strong.Strength)
                        : mix(Painted(here.Light), color, smoothstep(0.02, 0.06, here.Strength));
    shown = mix(vec3(dot(shown, vec3(0.2126, 0.7152, 0.0722))), shown, _Saturation);
    return vec4(clamp(shown, 0.0, 1.0) * texel.a, texel.a);
}
