[shader Screen/SnowPatches]
queue = 3000
_Texture = texture white

[pass 0 main]
cull = off   blend = alpha   write = off
[shared]
varying vec2 vUv;
varying float vCover;
[vertex]
#include OnGround.glsl
void main()
{
    // Each patch grows and melts within ten seconds.
    vCover = sin(fract(_Time.x * 0.1 + Chance()) * 3.14159);
    vUv = aUv0.xy;
    gl_Position = _ViewProjection * vec4(OnGround(), 1);
}
[fragment]
void main()
{
    vec4 snow = texture(_Texture, vUv);
    oColour = vec4(snow.rgb * min(_AmbientSky.rgb + _SunColour.rgb, vec3(1)), snow.a * vCover);
}
