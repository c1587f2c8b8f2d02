// A skin that is drawn in greys: the darker the grey, the further left its colour in the gradient.

vec4 Shade() {
    vec4 texel = texture(_MainTex, uv);
    float light = dot(texel.rgb, vec3(0.3, 0.59, 0.11)) / max(texel.a, 0.002);
    texel.rgb = texture(_GradientTex, vec2(light, 0.5)).rgb * texel.a;
    return Tinted(texel);
}
