[shader Screen/RainLightning]
queue = 2600
_Texture = texture white

[pass 0 main]
cull = off   blend = add   write = off
[shared]
varying vec2 vUv;
[vertex]
void main()
{
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
    // In the sky, behind everything.
    gl_Position.z = gl_Position.w * 0.99999;
}
[fragment]
void main() { oColour = texture(_Texture, vUv); }
