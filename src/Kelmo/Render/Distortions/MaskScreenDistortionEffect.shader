[shader Screen/MaskScreenDistortionEffect]
_Texture = texture white
_Mask = texture black
_Noise = texture grey
_Speed = number 0.15
_Strength = number 0.01

[pass 0 shimmer]
[fragment]
void main()
{
    vec2 place = vUv * vec2(_Texture_TexelSize.z / _Texture_TexelSize.w, 1);
    vec2 noise = texture(_Noise, place + vec2(0, -_Time.x * _Speed)).rg + texture(_Noise, place.yx - _Time.x * _Speed).gr;
    oColour = texture(_Texture, vUv + (noise - 1) * _Strength * texture(_Mask, vUv).a);
}
