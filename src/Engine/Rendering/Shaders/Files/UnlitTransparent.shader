[shader Unlit Transparent]
queue = 3000
tag RenderType = Transparent
_Texture = texture white
_Color = colour 1 1 1 1

[pass 0 main]
blend = alpha   write = off
[shared]
varying vec3 vWorld;
varying vec4 vColour;
varying vec2 vUv;
[vertex]
void main()
{
    vWorld = ToWorld(Skinned(aPosition));
    vColour = aColour * _Color;
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv) * vColour;
    oColour = vec4(Fogged(colour.rgb, vWorld), colour.a);
}
