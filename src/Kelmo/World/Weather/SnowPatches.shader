[shader Screen/SnowPatches]
queue = 3000
_Texture = texture white

[pass 0 main]
cull = off   blend = alpha   write = off
[shared]
varying vec2 vUv;
varying float vCover;
[vertex]
void main()
{
    // Each patch has a square metre of its own, grows and melts within ten seconds.
    vec2 cell = floor(aPosition.xz);
    float age = fract(_Time.x * 0.1 + fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453));
    vCover = sin(age * 3.14159);
    vUv = aUv0.xy;
    vec3 world = ToWorld(aPosition);
    // A little nearer to the eye, else uneven ground hides them.
    world += normalize(_CameraPosition.xyz - world) * 0.4;
    gl_Position = _ViewProjection * vec4(world, 1);
}
[fragment]
void main()
{
    vec4 snow = texture(_Texture, vUv);
    oColour = vec4(snow.rgb * min(_AmbientSky.rgb + _SunColour.rgb, vec3(1)), snow.a * vCover);
}
