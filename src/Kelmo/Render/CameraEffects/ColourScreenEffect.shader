[shader Screen/ColourScreenEffect]
_Texture = texture white
_Saturation = number 1
_Brightness = number 1
_Contrast = number 1
_AddColour = colour 0 0 0 0

[pass 0 colour]
[fragment]
void main()
{
    vec4 source = texture(_Texture, vUv);
    vec3 colour = source.rgb * _Brightness;
    colour = mix(vec3(dot(colour, vec3(0.299, 0.587, 0.114))), colour, _Saturation);
    oColour = vec4((colour - 0.5) * _Contrast + 0.5 + _AddColour.rgb, source.a);
}
