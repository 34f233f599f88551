_Texture = texture white
_Color = colour 1 1 1 1

[shared]
varying vec3 vWorld;
varying vec2 vUv;
varying vec4 vColour;
[vertex]
void main()
{
    vWorld = ToWorld(Skinned(aPosition));
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    vColour = aColour * _Color;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
