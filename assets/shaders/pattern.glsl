// A fabric: tiles that darken the greys of a picture, pixel for pixel.

vec4 Shade() {
    vec4 texel = texture(_MainTex, uv);
    vec3 tile = texelFetch(_PatternTex, ivec2(uv * vec2(textureSize(_MainTex, 0))) % textureSize(_PatternTex, 0), 0).rgb;
    float most = max(texel.r, max(texel.g, texel.b)), least = min(texel.r, min(texel.g, texel.b));
    texel.rgb *= mix(tile, vec3(1), smoothstep(0.02, 0.06, (most - least) / max(texel.a, 0.002)));
    return texel;
}
