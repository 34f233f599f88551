[shader Screen/RadialBlur]
_Texture = texture white
_Blurred = texture black
_Distance = number 0.26
_Strength = number 2.94

[pass 0 smear]
[fragment]
void main()
{
    vec2 way = (vUv - 0.5) * _Distance * 0.5;
    vec4 sum = vec4(0);
    for (int i = 0; i < 12; i++) sum += texture(_Texture, vUv - way * (float(i) / 11 - 0.35));
    oColour = sum / 12;
}

[pass 1 combine]
[fragment]
void main()
{
    float part = clamp(length(vUv - 0.5) * _Strength * min(_Distance * 8, 1), 0, 1);
    oColour = mix(texture(_Texture, vUv), texture(_Blurred, vUv), part);
}
