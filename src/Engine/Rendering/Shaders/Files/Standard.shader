[shader Standard]
queue = 2000
tag RenderType = Opaque
_Texture = texture white
_Color = colour 1 1 1 1

[pass 0 main]
[shared]
varying vec3 vWorld;
varying vec3 vNormal;
varying vec4 vColour;
varying vec2 vUv;
[vertex]
void main()
{
    vWorld = ToWorld(Skinned(aPosition));
    vNormal = ToWorldNormal(SkinnedNormal(aNormal));
    vColour = aColour * _Color;
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv) * vColour;
    oColour = vec4(Fogged(colour.rgb * Sunlit(normalize(vNormal)), vWorld), colour.a);
}
