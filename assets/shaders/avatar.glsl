// Greys take the colours of a paint, a row of pixels from dark to light; every other colour stays as it is drawn. The
// blue of the vertices says which paint: 255 none, 254 the first, and so on.

vec3 From(sampler2D paint, float grey) {
    bool isMissing = textureSize(paint, 0).x == 1;
    return isMissing ? vec3(grey) : textureLod(paint, vec2((grey * 255.0 + 0.5) / 256.0, 0.5), 0.0).rgb;
}

vec3 Painted(int number, float grey) {
    switch (number) {
        case 1: return From(_SkinTex, grey);
        case 2: return From(_HairTex, grey);
        case 3: return From(_EyesTex, grey);
        case 4: return From(_TopTex, grey);
        case 5: return From(_BottomTex, grey);
        case 6: return From(_DressTex, grey);
        case 7: return From(_OuterTex, grey);
        case 8: return From(_ShoesTex, grey);
        case 9: return From(_LegsTex, grey);
        case 10: return From(_NeckTex, grey);
        case 11: return From(_HatTex, grey);
    }
    return vec3(grey);
}

vec4 Shade() {
    vec4 texel = texture(_MainTex, uv);
    vec3 shown = texel.rgb / max(texel.a, 0.002);
    float most = max(shown.r, max(shown.g, shown.b)), least = min(shown.r, min(shown.g, shown.b));

    int paint = int(round((1.0 - colorAsGiven.b) * 255.0));
    if (paint > 0 && paint <= 11) shown = mix(Painted(paint, most), shown, smoothstep(0.02, 0.06, most - least));
    shown = mix(vec3(dot(shown, vec3(0.2126, 0.7152, 0.0722))), shown, _Saturation);

    texel.rgb = clamp(shown, 0.0, 1.0) * texel.a;
    if (paint <= 11) texel.b /= colorAsGiven.b;  // that was a number, not a tint
    return Tinted(texel);
}
