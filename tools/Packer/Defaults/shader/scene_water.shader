[shader Scene/Water]
queue = 3000
tag RenderType = Transparent
keywords = RIPPLES
_Texture = texture white
_Color = colour 0.3 0.64 0.67 0.72
_Waves = number 1
_Shine = number 0.45
_Mirror = texture none
_MirrorPlace = matrix

// Without waves it is polished ground. _Shine says how much of a mirror it is from above; the host fills in what it shows.
[pass 0 main]
blend = alpha   write = off
[shared]
varying vec3 vWorld;
varying vec2 vUv;
[vertex]
void main()
{
    vWorld = ToWorld(aPosition);
    vUv = aUv0.xy;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
float Ripple(vec2 at, float time)
{
    return sin(at.x * 1.9 + time * 1.1) * sin(at.y * 1.4 - time * 0.8) + 0.5 * sin(at.x * 3.7 - at.y * 2.9 + time * 1.7);
}

#ifdef RIPPLES
uniform sampler2D _Ripples;

float Pushed(vec2 way)
{
    vec2 wave = texture(_Ripples, vUv + way / vec2(textureSize(_Ripples, 0))).rg;
    return wave.r - wave.g;
}
#endif

vec3 Normal()
{
    vec2 at = vWorld.xz;
    float time = _Time.y, height = Ripple(at, time);
    vec2 slope = vec2(Ripple(at + vec2(0.15, 0), time), Ripple(at + vec2(0, 0.15), time)) - height;
#ifdef RIPPLES
    slope += 4.0 * (vec2(Pushed(vec2(1, 0)), Pushed(vec2(0, 1))) - Pushed(vec2(0)));
#endif
    return normalize(vec3(slope.x * _Waves, 3.2, slope.y * _Waves));
}

vec4 Mirrored(vec3 normal)
{
    vec4 seen = _MirrorPlace * vec4(vWorld + vec3(normal.x, 0, normal.z) * 0.5, 1);
    // Waves at the edges of the screen look beyond the picture: there its edge goes on.
    return texture(_Mirror, clamp(seen.xy / seen.w * 0.5 + 0.5, 0.0, 1.0));
}

void main()
{
    vec3 normal = Normal(), eye = normalize(_CameraPosition.xyz - vWorld);
    // The product of two unit vectors may pass 1 by a rounding, and a power of less than zero is no number.
    float edge = pow(1.0 - clamp(dot(normal, eye), 0.0, 1.0), 4.0);
    float glint = pow(max(dot(reflect(-_SunDirection.xyz, normal), eye), 0.0), 90.0);
    vec4 own = texture(_Texture, vUv * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw) * _Color, mirror = Mirrored(normal);
    float shine = mirror.a * mix(_Shine, 1.0, edge);
    vec3 colour = mix(mix(own.rgb * Sunlit(normal), _FogColour.rgb, edge * 0.55), mirror.rgb, shine);
    oColour = vec4(Fogged(colour + _SunColour.rgb * glint * SunSeen(), vWorld), max(mix(own.a, 1.0, edge), shine));
}
