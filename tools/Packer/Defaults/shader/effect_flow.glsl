_Texture = texture white
_Mask = texture white
_Flow = texture grey
_Color = colour 1 1 1 1
_Brightness = number 1
_Place = vector 0 0 1 1
_MaskPlace = vector 0 0 1 1
_Turns = vector 0 0 0 0
_Tile = vector 0 0 1 1
_Drift = vector 0 0 0 0

// Places hold offset and scale, turns the degrees of texture, mask and flow. The drift is the way of the flow, its strength
// and what its colours count from.
[shared]
varying vec3 vWorld;
varying vec2 vUv;
varying vec4 vColour;
[vertex]
void main()
{
    vUv = aUv0.xy;
    vColour = aColour * _Color;
    vWorld = ToWorld(Skinned(aPosition));
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
vec2 Turned(vec2 at, float degrees)
{
    float c = cos(radians(degrees)), s = sin(radians(degrees));
    return mat2(c, -s, s, c) * (at - 0.5) + 0.5;
}

vec4 Flowing()
{
    vec2 bend = (texture(_Flow, Turned(vUv, _Turns.z) + _Drift.xy).rg + _Drift.w) * _Drift.z;
    vec2 at = Turned(vUv, _Turns.x) * _Place.zw + _Place.xy + bend;
    vec2 tile = _Tile.zw == vec2(1) ? at : _Tile.xy + fract(at) * _Tile.zw;
    vec4 colour = textureGrad(_Texture, tile, dFdx(at) * _Tile.zw, dFdy(at) * _Tile.zw) * vColour;
    vec4 mask = texture(_Mask, Turned(vUv, _Turns.y) * _MaskPlace.zw + _MaskPlace.xy);
    return vec4(colour.rgb * _Brightness, colour.a * mask.r * mask.a);
}
