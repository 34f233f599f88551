_Texture = texture white
_Color = colour 1 1 1 1
_Sway = number 0

[shared]
varying vec3 vWorld;
varying vec3 vNormal;
varying vec2 vUv;
[vertex]
void main()
{
    vWorld = ToWorld(aPosition);
    float wind = sin(_Time.y * 1.3 + vWorld.x * 0.35 + vWorld.z * 0.21) + 0.4 * sin(_Time.y * 3.1 + vWorld.x);
    vWorld.xz += vec2(0.8, 0.5) * wind * _Sway * aPosition.y * aPosition.y * 0.012;
    vNormal = ToWorldNormal(aNormal);
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
vec4 Shaded()
{
    vec4 colour = texture(_Texture, vUv) * _Color;
    return vec4(Fogged(colour.rgb * Sunlit(normalize(vNormal)), vWorld), colour.a);
}

