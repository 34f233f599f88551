[shader Screen/ModelView]
queue = 3000
tag RenderType = Transparent
_Texture = texture none
_EffectTex = texture white
_Color = colour 1 1 1 1

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = premultiplied
[shared]
varying vec4 vColour;
varying vec2 vUv;
varying vec2 vPoint;
[vertex]
void main()
{
    vPoint = aPosition.xy;
    vUv = aUv0.xy;
    vColour = aColour * _Color;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}
[fragment]
// The picture is larger than the image: four samples a pixel smooth the edges. Colours in it have been multiplied by alpha.
void main()
{
    vec2 across = dFdx(vUv) * 0.25, up = dFdy(vUv) * 0.25;
    oColour = texture(_Texture, vUv + across + up) + texture(_Texture, vUv + across - up)
        + texture(_Texture, vUv - across + up) + texture(_Texture, vUv - across - up);
    oColour *= vec4(vColour.rgb, 1) * vColour.a * ClipUi(vPoint) * texture(_EffectTex, vUv).r * 0.25;
    if (oColour.a < 0.002) discard;
}
