[shader Screen/ScreenFadeOut]
_Texture = texture white
_Amount = number 0

[pass 0 fade]
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv);
    oColour = vec4(colour.rgb * (1 - _Amount), colour.a);
}
