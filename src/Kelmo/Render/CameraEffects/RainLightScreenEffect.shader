[shader Screen/RainLightScreenEffect]
_Texture = texture white
_Brightness = number 1
_Glow = number 0

[pass 0 flash]
[fragment]
// Cold light, and a veil of it in front of everything.
void main()
{
    vec4 colour = texture(_Texture, vUv);
    oColour = vec4(colour.rgb * _Brightness + vec3(0.85, 0.93, 1) * _Glow, colour.a);
}
