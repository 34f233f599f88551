[shader UI/PostUIDissolve]
_DissolveAmount = number 0
_DissolveGlow = number 1
_DissolvePattern = texture none
#include UIEffect.glsl
float Grain(vec2 at)
{
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, fract(at));
    vec2 right = vec2(1, 0), up = vec2(0, 1);
    return mix(
        mix(Chance(cell), Chance(cell + right), part.x),
        mix(Chance(cell + up), Chance(cell + right + up), part.x), part.y);
}

void main()
{
    vec4 colour = texture(_Texture, vUv) * vColour;
    vec2 place = (vUv - vArea.xy) / max(vArea.zw - vArea.xy, vec2(1e-6));
    vec4 pattern = texture(_DissolvePattern, place);
    float grain = 0.65 * Grain(place * 8.0) + 0.35 * Grain(place * 23.0);
    float left = mix(grain, pattern.r, pattern.a) * 0.98 + 0.01 - _DissolveAmount;
    float edge = 1.0 - smoothstep(0.0, 0.1 * min(_DissolveAmount * 8.0, 1.0) + 1e-4, left);
    Show(vec4(mix(colour.rgb, vec3(1.0, 0.6, 0.2) * _DissolveGlow, edge), left < 0.0 ? 0.0 : colour.a));
}

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha
