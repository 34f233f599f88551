[shader Screen/RainSplash]
queue = 3000
_Texture = texture white

[pass 0 main]
cull = off   blend = alpha   write = off
[shared]
varying vec2 vUv;
varying float vAge;
[vertex]
#include OnGround.glsl
void main()
{
    // With its square metre, each splash has a moment of its own.
    vAge = fract(_Time.x * 2.5 + Chance());
    vUv = aUv0.xy;
    gl_Position = _ViewProjection * vec4(OnGround(), 1);
}
[fragment]
// The ring grows and fades.
void main()
{
    vec4 ring = textureLod(_Texture, clamp((vUv - 0.5) / (0.15 + 0.85 * vAge) + 0.5, 0.0, 1.0), 0.0);
    oColour = vec4(ring.rgb * min(_AmbientSky.rgb + _SunColour.rgb, vec3(1)), ring.a * (1 - vAge));
}
