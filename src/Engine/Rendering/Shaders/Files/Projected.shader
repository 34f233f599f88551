[shader Projected]
queue = 2490
_Texture = texture white
_Color = colour 1 1 1 1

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
    vec3 place = vSlide.xyz / vSlide.w;
    oColour = texture(_Texture, place.xy) * _Color;
    // Last: the mip level of a pixel follows from its neighbours, which must still be there.
    if (vSlide.w <= 0 || clamp(place, 0, 1) != place) discard;
}
