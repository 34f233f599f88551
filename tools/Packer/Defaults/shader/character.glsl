_Texture = texture white
_Color = colour 1 1 1 1
_Brightness = number 1
_Ghost = number 0
_FlashColor = colour 0 0 0 0
_Flash = number 0

[shared]
varying vec3 vWorld;
varying vec3 vNormal;
varying vec2 vUv;
// Where the point lies while the body stands still: patterns stick to it.
varying vec3 vBody;
[vertex]
void main()
{
    vWorld = ToWorld(Skinned(aPosition));
    vNormal = ToWorldNormal(SkinnedNormal(aNormal));
    vBody = aPosition;
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
// Opaque passes thin out in a fixed pattern instead of blending.
bool IsSeen(float alpha)
{
#ifdef _SHADOW
    alpha *= 4.0; // Whoever is thinned out keeps it until hardly anything is left.
#endif
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    int order = ((cell.x ^ cell.y) & 1) * 8 + (cell.y & 1) * 4 + (((cell.x ^ cell.y) >> 1) & 1) * 2 + (cell.y >> 1);
    return alpha * 16.0 > float(order) + 0.5;
}

vec4 Shaded()
{
    vec4 colour = texture(_Texture, vUv) * _Color;
    vec3 normal = normalize(vNormal), eye = normalize(_CameraPosition.xyz - vWorld);
    float side = 1.0 - clamp(dot(normal, eye), 0.0, 1.0), rim = side * side * side;
    vec3 light = Sunlit(normal) + _AmbientSky.rgb * rim * 0.5;
    vec3 lit = colour.rgb * light * _Brightness + _FlashColor.rgb * _Flash;
    return vec4(Fogged(mix(lit, _AmbientSky.rgb * (0.6 + rim), _Ghost), vWorld), colour.a);
}

