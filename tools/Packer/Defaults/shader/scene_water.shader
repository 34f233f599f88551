[shader Scene/Water]
queue = 3000
tag RenderType = Transparent
_Color = colour 0.3 0.64 0.67 0.72

[pass 0 main]
blend = alpha   write = off
[shared]
varying vec3 vWorld;
[vertex]
void main()
{
    vWorld = ToWorld(aPosition);
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
float Ripple(vec2 at, float time)
{
    return sin(at.x * 1.9 + time * 1.1) * sin(at.y * 1.4 - time * 0.8) + 0.5 * sin(at.x * 3.7 - at.y * 2.9 + time * 1.7);
}

void main()
{
    vec2 at = vWorld.xz;
    float time = _Time.y, height = Ripple(at, time);
    vec3 normal = normalize(vec3(Ripple(at + vec2(0.15, 0), time) - height, 3.2, Ripple(at + vec2(0, 0.15), time) - height));
    vec3 eye = normalize(_CameraPosition.xyz - vWorld);
    // The product of two unit vectors may pass 1 by a rounding, and a power of less than zero is no number.
    float edge = pow(1.0 - clamp(dot(normal, eye), 0.0, 1.0), 4.0);
    float glint = pow(max(dot(reflect(-_SunDirection.xyz, normal), eye), 0.0), 90.0);
    vec3 colour = mix(_Color.rgb * Sunlit(normal), _FogColour.rgb, edge * 0.55) + _SunColour.rgb * glint;
    oColour = vec4(Fogged(colour, vWorld), mix(_Color.a, 1.0, edge));
}
