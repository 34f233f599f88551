[shader Screen/TwirlEffect]
_Texture = texture white
_Area = vector 0.5 0.5 0.3 0.3
_Angle = number 0

[pass 0 twirl]
[fragment]
void main()
{
    vec2 ratio = vec2(_Texture_TexelSize.z / _Texture_TexelSize.w, 1), way = (vUv - _Area.xy) * ratio;
    float part = 1 - min(length((vUv - _Area.xy) / max(_Area.zw, 0.0001)), 1);
    float angle = _Angle * part * part * (3 - 2 * part), s = sin(angle), c = cos(angle);
    oColour = texture(_Texture, _Area.xy + vec2(c * way.x - s * way.y, s * way.x + c * way.y) / ratio);
}
