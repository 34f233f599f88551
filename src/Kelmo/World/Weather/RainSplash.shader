[shader Screen/RainSplash]
queue = 3000
_Texture = texture white

[pass 0 main]
cull = off   blend = alpha   write = off
[shared]
varying vec2 vUv;
varying float vAge;
[vertex]
void main()
{
    // Each splash has a square metre of its own, and with it a moment of its own.
    vec2 cell = floor(aPosition.xz);
    vAge = fract(_Time.x * 2.5 + fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453));
    vUv = aUv0.xy;
    vec3 world = ToWorld(aPosition);
    // A little nearer to the eye, else uneven ground hides them.
    world += normalize(_CameraPosition.xyz - world) * 0.4;
    gl_Position = _ViewProjection * vec4(world, 1);
}
[fragment]
// The ring grows and fades.
void main()
{
    vec4 ring = textureLod(_Texture, clamp((vUv - 0.5) / (0.15 + 0.85 * vAge) + 0.5, 0.0, 1.0), 0.0);
    oColour = vec4(ring.rgb * min(_AmbientSky.rgb + _SunColour.rgb, vec3(1)), ring.a * (1 - vAge));
}
