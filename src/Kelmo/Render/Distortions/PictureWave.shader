[shader Screen/PictureWave]
_Texture = texture white
_Centre = vector 0.5 0.5 0 0
_Look = vector 0.01 4 1 1

[pass 0 wave]
[shared]
varying vec2 vFrom;
[vertex]
void main()
{
    vec2 point = aPosition.xy * 0.5 + 0.5, ratio = vec2(_Texture_TexelSize.z / _Texture_TexelSize.w, 1);
    vec2 way = (point - _Centre.xy) * ratio;
    float far = length(way), calm = clamp(1 - far / max(_Look.w, 0.0001), 0, 1);
    float push = sin((far * _Look.y - _Time.x * _Look.z) * 6.2831853) * _Look.x * calm;
    vFrom = point + way / max(far, 0.0001) / ratio * push;
    gl_Position = vec4(aPosition.xy, 0, 1);
}
[fragment]
void main() { oColour = texture(_Texture, vFrom); }
