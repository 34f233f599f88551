[shader Fallback]
queue = 2000
tag RenderType = Opaque
_Texture = texture white
_Color = colour 1 1 1 1

[pass 0 main]
[shared]
varying vec2 vUv;
[vertex]
void main()
{
    vUv = aUv0.xy;
    gl_Position = _ViewProjection * vec4(ToWorld(Skinned(aPosition)), 1);
}
[fragment]
void main() { oColour = texture(_Texture, vUv) * _Color; }
