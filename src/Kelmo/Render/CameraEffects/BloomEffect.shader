[shader Screen/BloomEffect]
_Texture = texture white
_Glow = texture black
_FilterValue = vector 0.6 0.6 0.6 1.6
_Offsets = vector 1.5 0.5 -0.5 1.5
_StretchWidth = number 3
_AlphaMask = number 0
_Combine = number 1

[shared]
vec4 Pair(vec2 offset)
{
    offset *= _Texture_TexelSize.xy;
    return texture(_Texture, vUv + offset) + texture(_Texture, vUv - offset);
}

[pass 0 filter]
[fragment]
void main()
{
    vec4 colour = (Pair(vec2(1, 1)) + Pair(vec2(1, -1))) * 0.25;
    oColour = vec4(max(colour.rgb - _FilterValue.rgb, 0) * _FilterValue.a * mix(1, colour.a, _AlphaMask), 1);
}

[pass 1 blur]
[fragment]
void main() { oColour = (Pair(_Offsets.xy) + Pair(_Offsets.zw) + Pair(_Offsets.xy * 2) + Pair(_Offsets.zw * 2)) * 0.125; }

[pass 2 stretch]
[fragment]
void main()
{
    vec2 step = vec2(_StretchWidth, 0);
    oColour = texture(_Texture, vUv) * 0.25 + Pair(step * 0.5) * 0.2 + Pair(step) * 0.125 + Pair(step * 1.5) * 0.05;
}

[pass 3 combine]
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv);
    oColour = vec4(colour.rgb + texture(_Glow, vUv).rgb * _Combine, colour.a);
}
