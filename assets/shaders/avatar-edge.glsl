// The lamp's light on the outline of a person, from the upper right: how much is open around a point a little nearer to
// the lamp. It fades out towards the elbows and the far side.

vec4 Shade() {
    vec2 texel = 1.0 / vec2(textureSize(_MainTex, 0));
    vec2 nearer = uv + vec2(0.8, -0.6) * _Reach * texel;
    float open = 0.0;
    for (int i = 0; i < 12; ++i) {
        float turn = 2.4 * float(i), away = _Reach * sqrt((float(i) + 0.5) / 12.0);
        open += 1.0 - texture(_MainTex, nearer + vec2(cos(turn), sin(turn)) * away * texel).a;
    }
    float reached = smoothstep(0.2, 0.55, uv.x) * smoothstep(0.0, 0.35, 1.0 - uv.y);
    return vec4(_LampColor.rgb, _Cover) * smoothstep(0.1, 0.9, open / 12.0) * reached * _Strength;
}
