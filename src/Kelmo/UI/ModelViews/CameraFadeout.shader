[shader Screen/CameraFadeout]
_Texture = texture white
_Beneath = texture none
_FadingWidth = number 100

[pass 0 fade]
[fragment]
void main()
{
    vec2 away = min(vUv, 1 - vUv) / _Texture_TexelSize.xy;
    vec2 seen = smoothstep(0.0, max(_FadingWidth, 0.001), away);
    oColour = mix(texture(_Beneath, vUv), texture(_Texture, vUv), seen.x * seen.y);
}
