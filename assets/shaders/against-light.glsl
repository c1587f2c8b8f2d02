// Whoever stands before a lamp, seen from behind: clothes nearly night, hair wholly, and the light on the outline.

vec4 Shade() {
    vec2 texel = 1.0 / vec2(textureSize(_MainTex, 0));
    float open = 0.0;
    for (int i = 0; i < 16; ++i) {
        float turn = 2.4 * float(i), away = _Reach * sqrt((float(i) + 0.5) / 16.0);
        open += 1.0 - texture(_MainTex, uv + vec2(cos(turn), sin(turn)) * away * texel).a;
    }
    vec4 own = texture(_MainTex, uv);
    // A head's front would look away from the lamp.
    float clothes = smoothstep(_Neck, _Neck + 0.05, uv.y) * 0.22;
    vec3 color = mix(_NightColor.rgb, own.rgb * vec3(0.8, 0.55, 0.65), clothes);
    color = mix(color, _LampColor.rgb, smoothstep(0.05, 0.5, open / 16.0) * (1.0 - 0.5 * uv.y));
    return vec4(color, 1.0) * smoothstep(0.3, 0.7, own.a);
}
