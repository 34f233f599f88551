[shader UI/PostUILinearDodge]
_DodgeColor = colour 1 1 1 1
_DodgeWeight = number 0
#include UIEffect.glsl
void main()
{
    vec4 colour = texture(_Texture, vUv) * vColour;
    Show(vec4(colour.rgb + _DodgeColor.rgb * _DodgeWeight, colour.a));
}

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha
