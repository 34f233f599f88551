[shader UI/PostUIDiscolor]
_Scale = number 0
#include UIEffect.glsl
void main()
{
    vec4 colour = texture(_Texture, vUv) * vColour;
    float grey = dot(colour.rgb, vec3(0.299, 0.587, 0.114));
    Show(vec4(mix(vec3(grey), colour.rgb, _Scale), colour.a));
}

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha
