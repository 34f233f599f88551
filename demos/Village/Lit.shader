[shader Village/Lit]
tag RenderType = Opaque
_Texture = texture white
_Color = colour 1 1 1 1

[pass 0 main]
[shared]
varying vec3 vWorld;
varying vec3 vNormal;
varying vec3 vColour;
varying vec2 vUv;
[vertex]
void main()
{
    vWorld = ToWorld(Skinned(aPosition));
    vNormal = ToWorldNormal(SkinnedNormal(aNormal));

    // The vertex's alpha says how much of the dye it takes: cloth does, skin does not.
    vColour = aColour.rgb * mix(vec3(1), _Color.rgb, aColour.a);
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
uniform sampler2D _SunDepth;
uniform mat4 _WorldToSun;

float Reached(vec2 place, float depth) { return texture(_SunDepth, place).r < depth ? 0.0 : 1.0; }

float Sunshine(vec3 normal)
{
    vec4 seen = _WorldToSun * vec4(vWorld + normal * 0.03, 1);
    vec3 place = seen.xyz * 0.5 + 0.5;
    if (clamp(place, 0, 1) != place) return 1.0;
    float size = float(textureSize(_SunDepth, 0).x), depth = place.z - 0.0006;
    vec2 pixel = place.xy * size - 0.5, part = fract(pixel), corner = (floor(pixel) + 0.5) / size;
    float step = 1 / size;
    return mix(
        mix(Reached(corner, depth), Reached(corner + vec2(step, 0), depth), part.x),
        mix(Reached(corner + vec2(0, step), depth), Reached(corner + vec2(step), depth), part.x), part.y);
}

void main()
{
    vec3 normal = normalize(vNormal);
    float facing = max(dot(normal, _SunDirection.xyz), 0);
    vec3 light = Ambient(normal) + (facing > 0 ? _SunColour.rgb * facing * Sunshine(normal) : vec3(0));
    oColour = vec4(Fogged(texture(_Texture, vUv).rgb * vColour * light, vWorld), 1);
}
