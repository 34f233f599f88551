[shader UI/PostUILuminance]
keywords = GRAY
_Luminance = number 1
#include UIEffect.glsl
void main()
{
    vec4 colour = texture(_Texture, vUv) * vColour;
#ifdef GRAY
    colour.rgb = vec3(dot(colour.rgb, vec3(0.299, 0.587, 0.114)));
#endif
    Show(vec4(colour.rgb * _Luminance, colour.a));
}

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha
