[shader UI/Mesh Text]
queue = 3000
tag RenderType = Transparent
_Texture = texture white
_Alpha = number 1

[pass 0 main]
cull = off   depth = always   write = off   blend = alpha

[vertex]
varying vec2 vUv;
void main()
{
    vUv = aUv0.xy;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}

[fragment]
varying vec2 vUv;
void main()
{
    oColour = texture(_Texture, vUv);
    oColour.a *= _Alpha;
}
