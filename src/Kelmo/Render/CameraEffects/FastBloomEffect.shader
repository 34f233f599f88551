[shader Screen/FastBloomEffect]
_Texture = texture white
_Glow = texture black
_Parameter = vector 0.5 0 0.25 0.75

[shared]
vec4 Pair(vec2 offset)
{
    offset *= _Texture_TexelSize.xy * _Parameter.x;
    return texture(_Texture, vUv + offset) + texture(_Texture, vUv - offset);
}

vec4 Line(vec2 step)
{
    return texture(_Texture, vUv) * 0.3 + Pair(step) * 0.2 + Pair(step * 2) * 0.1 + Pair(step * 3) * 0.05;
}

vec4 ShortLine(vec2 step) { return texture(_Texture, vUv) * 0.4 + Pair(step * 1.5) * 0.3; }

[pass 0 combine]
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv);
    oColour = vec4(colour.rgb + texture(_Glow, vUv).rgb, colour.a);
}

[pass 1 shrink]
[fragment]
void main()
{
    vec4 colour = (Pair(vec2(1, 1)) + Pair(vec2(1, -1))) * 0.25;
    oColour = vec4(max(colour.rgb - _Parameter.z, 0) * _Parameter.w, 1);
}

[pass 2 upright]
[fragment]
void main() { oColour = Line(vec2(0, 1)); }

[pass 3 across]
[fragment]
void main() { oColour = Line(vec2(1, 0)); }

[pass 4 upright short]
[fragment]
void main() { oColour = ShortLine(vec2(0, 1)); }

[pass 5 across short]
[fragment]
void main() { oColour = ShortLine(vec2(1, 0)); }
