[shader Character/Outline]
queue = 2460
tag RenderType = Transparent
_Body = number 1
#include character.glsl
// Thins out in the same pattern as an opaque body: else it would be seen through that.
void main()
{
    if (!IsSeen(_Body))
        discard;
    oColour = _Color;
}

[pass 0 main]
cull = front   blend = alpha   offset = 1
[vertex]
// As wide on the screen however far away, but never wider than a finger.
void main()
{
    vec3 place = ToWorld(Skinned(aPosition));
    float distance = (_ViewProjection * vec4(place, 1)).w;
    float width = min(0.01 * distance / _Projection[1][1], 0.04);
    gl_Position = _ViewProjection * vec4(place + normalize(ToWorldNormal(SkinnedNormal(aNormal))) * width, 1);
}
