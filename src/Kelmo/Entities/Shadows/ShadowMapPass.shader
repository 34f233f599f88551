[shader Screen/ShadowMapPass]
_Texture = texture white
_Depth = texture white
_Map = texture white
_ToMap = matrix
_Light = vector 0 1 0 1

[pass 0 shade]
[fragment]
#include Seen.glsl

float Hidden(vec2 place, float depth) { return texture(_Map, place).r < depth - 0.002 ? 1.0 : 0.0; }

void main()
{
    oColour = texture(_Texture, vUv);
    float depth = texture(_Depth, vUv).r;
    vec3 way = transpose(mat3(_View)) * Seen(depth);
    vec3 normal = normalize(cross(dFdy(way), dFdx(way)));

    // What faces away from the light is dark already; the rest must not shade itself.
    float facing = dot(normal, _Light.xyz);
    vec3 place = (_ToMap * vec4(_CameraPosition.xyz + way + normal * 0.06, 1)).xyz * 0.5 + 0.5;
    if (depth == 1 || clamp(place, 0, 1) != place) return;
    float hidden = 0;
    for (int i = 0; i < 9; i++)
        hidden += Hidden(place.xy + vec2(i % 3 - 1, i / 3 - 1) * _Map_TexelSize.xy, place.z);
    oColour.rgb *= 1 - hidden / 9 * clamp(_Light.w, 0, 1) * smoothstep(0.1, 0.3, facing);
}
