[shader Character/Outline]
queue = 2460
tag RenderType = Transparent
_Body = number 1
_Feet = number 0
#include character.glsl
// Thins out in the same pattern as an opaque body: else it would be seen through that.
void main()
{
    if (!IsSeen(_Body))
        discard;
    oColour = _Color;
}

[pass 0 main]
cull = front   blend = alpha
[vertex]
// As wide on the screen however far away, but never wider than a finger. It lies farther away than it is drawn, so that the
// body hides the lines of its own nose and hair, but not so far that the ground would hide all of it.
void main()
{
    vec3 place = ToWorld(Skinned(aPosition));
    float distance = (_ViewProjection * vec4(place, 1)).w;
    float width = min(0.01 * distance / _Projection[1][1], 0.04);
    place += normalize(ToWorldNormal(SkinnedNormal(aNormal))) * width;
    gl_Position = _ViewProjection * vec4(place, 1);
    vec4 behind = gl_Position - clamp((place.y - _Feet) * 0.5, 0.0, 0.15) * _Projection[2];
    gl_Position.z = behind.z / behind.w * gl_Position.w;
}
