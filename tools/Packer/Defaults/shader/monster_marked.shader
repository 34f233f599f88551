[shader Monster/Marked]
queue = 2000
tag RenderType = Opaque
_Mark = number 0
#include character.glsl
// The mark runs from 0, none, to 1: the body glows from its edge inwards.
void main()
{
    oColour = Shaded();
    if (!IsSeen(oColour.a))
        discard;
    float edge = 1.0 - max(dot(normalize(vNormal), normalize(_CameraPosition.xyz - vWorld)), 0.0);
    oColour = vec4(mix(oColour.rgb, vec3(1.0, 0.42, 0.22), _Mark * (0.25 + 0.75 * edge)), 1.0);
}

[pass 0 main]
