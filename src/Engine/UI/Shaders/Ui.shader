[shader UI/Default]
queue = 3000
tag RenderType = Transparent
_Texture = texture white
_Color = colour 1 1 1 1

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha

[vertex]
varying vec4 vColour;
varying vec2 vUv;
varying vec2 vPoint;
void main()
{
    vPoint = aPosition.xy;
    vUv = aUv0.xy;
    vColour = aColour * _Color;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}

[fragment]
varying vec4 vColour;
varying vec2 vUv;
varying vec2 vPoint;
void main()
{
    oColour = texture(_Texture, vUv) * vColour;
    oColour.a *= ClipUi(vPoint);
    // Transparent pixels must not count where the stencil is written.
    if (oColour.a < 0.002) discard;
}
