[shader Screen/Ripple]
_Texture = texture white
_Look = vector 60 -30 1 0.3
_Elapsed = number 0

[pass 0 ripple]
[fragment]
void main()
{
    vec2 ratio = vec2(_Texture_TexelSize.z / _Texture_TexelSize.w, 1), way = (vUv - 0.5) * ratio;
    float far = length(way), band = max(1 - abs(_Elapsed - far) / max(_Look.w, 0.0001), 0);
    float push = sin(far * _Look.x + _Time.x * _Look.y) * _Look.z * 0.01 * band;
    oColour = texture(_Texture, vUv + way / max(far, 0.0001) / ratio * push);
}
