[shader Character/Wave]
queue = 3000
tag RenderType = Transparent
_WaveHeight = number 0.05
_WaveCount = number 3
#include character.glsl
void main() { oColour = Shaded(); }

[pass 0 main]
blend = alpha   write = on
[vertex]
// The thinner the body, the higher the waves that run up it.
void main()
{
    vec4 place = vec4(ToWorld(Skinned(aPosition)), 1);
    float wave = sin((place.y * _WaveCount - _Time.x) * 6.2832) * _WaveHeight * (1.0 - _Color.a);
    place.xyz += vec3(_View[0][0], _View[1][0], _View[2][0]) * wave;
    vWorld = place.xyz;
    vNormal = ToWorldNormal(SkinnedNormal(aNormal));
    vBody = aPosition;
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * place;
}
