[shader Screen/FallingDrops]
queue = 3000
_Texture = texture white

[pass 0 main]
cull = off   blend = alpha   write = off
[shared]
varying vec2 vUv;
[vertex]
void main()
{
    vUv = aUv0.xy;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}
[fragment]
// As bright as the air around them, so that evening rain is dark.
void main()
{
    vec4 drop = texture(_Texture, vUv);
    oColour = vec4(drop.rgb * min(_AmbientSky.rgb + _SunColour.rgb * 0.6, vec3(1)), drop.a);
}
