// Small on the screen, a pixel covers many of the picture's: its four quarters stand for them.

vec4 Shade() {
    vec2 right = dFdx(uv) * 0.25, up = dFdy(uv) * 0.25;
    return Tinted((texture(_MainTex, uv - right - up) + texture(_MainTex, uv + right - up) +
                   texture(_MainTex, uv - right + up) + texture(_MainTex, uv + right + up)) * 0.25);
}
