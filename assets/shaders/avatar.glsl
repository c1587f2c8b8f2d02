vec4 Shade() {
#ifdef SMALL
    // A pixel covers many of the picture's: its four quarters stand for them.
    vec2 right = dFdx(uv) * 0.25, up = dFdy(uv) * 0.25;
    return Tinted((texture(_MainTex, uv - right - up) + texture(_MainTex, uv + right - up) +
                   texture(_MainTex, uv - right + up) + texture(_MainTex, uv + right + up)) * 0.25);
#else
    return Tinted(texture(_MainTex, uv));
#endif
}
