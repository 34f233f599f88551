[shader Screen/RapidBlurEffect]
_Texture = texture white
_Spread = number 1

[shared]
vec4 Line(vec2 step)
{
    step *= _Texture_TexelSize.xy * _Spread;
    vec4 sum = texture(_Texture, vUv) * 0.324;
    sum += (texture(_Texture, vUv + step) + texture(_Texture, vUv - step)) * 0.232;
    sum += (texture(_Texture, vUv + step * 2) + texture(_Texture, vUv - step * 2)) * 0.0855;
    return sum + (texture(_Texture, vUv + step * 3) + texture(_Texture, vUv - step * 3)) * 0.0205;
}

[pass 0 shrink]
[fragment]
void main()
{
    vec2 side = _Texture_TexelSize.xy * max(_Spread, 0.5);
    oColour = (texture(_Texture, vUv + side) + texture(_Texture, vUv - side)
        + texture(_Texture, vUv + side * vec2(1, -1)) + texture(_Texture, vUv + side * vec2(-1, 1))) * 0.25;
}

[pass 1 upright]
[fragment]
void main() { oColour = Line(vec2(0, 1)); }

[pass 2 across]
[fragment]
void main() { oColour = Line(vec2(1, 0)); }
