[shader Character/Ghost]
queue = 3000
tag RenderType = Transparent
#include character.glsl
// One colour, which is thickest where the body turns away.
void main()
{
    float edge = 1.0 - abs(dot(normalize(vNormal), normalize(_CameraPosition.xyz - vWorld)));
    oColour = vec4(Fogged(_Color.rgb, vWorld), _Color.a * (0.25 + 0.75 * edge));
}

[pass 0 main]
blend = alpha   write = on
