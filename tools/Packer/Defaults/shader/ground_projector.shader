[shader Ground/Projector]
queue = 2480
tag RenderType = Transparent
_Texture = texture white
_FalloffTex = texture white
_Color = colour 1 1 1 1
_Brightness = number 1

[pass 0 main]
blend = alpha   write = off   offset = -1
[shared]
varying vec4 vSlide;
[vertex]
uniform mat4 _Projector;
void main()
{
    vec3 world = ToWorld(Skinned(aPosition));
    vSlide = _Projector * vec4(world, 1);
    gl_Position = _ViewProjection * vec4(world, 1);
}
[fragment]
void main()
{
    oColour = texture(_Texture, vSlide.xy) * _Color;
    // From left to right the falloff goes down with the light.
    oColour = vec4(oColour.rgb * _Brightness, oColour.a * texture(_FalloffTex, vSlide.zz).a);
    // Last: the mip level of a pixel follows from its neighbours, which must still be there.
    if (clamp(vSlide.xyz, 0.0, 1.0) != vSlide.xyz)
        discard;
}
