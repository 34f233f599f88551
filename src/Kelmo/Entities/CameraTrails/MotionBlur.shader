[shader Screen/MotionBlur]
_Texture = texture white
_Trail = texture black
_Hero = texture black
_Kept = number 0.5
_Intensity = number 4
_Spread = number 1
_Shift = vector 0 0 0 0

[pass 0 soften]
[fragment]
void main()
{
    vec2 reach = _Texture_TexelSize.xy * _Spread;
    oColour = 0.25 * (texture(_Texture, vUv + reach) + texture(_Texture, vUv - reach)
        + texture(_Texture, vUv + reach * vec2(1, -1)) + texture(_Texture, vUv - reach * vec2(1, -1)));
}

[pass 1 gather]
[fragment]
void main() { oColour = mix(texture(_Texture, vUv), texture(_Trail, vUv + _Shift.xy), _Kept); }

[pass 2 smear]
[fragment]
void main() { oColour = vec4(texture(_Trail, vUv).rgb, 1); }

[pass 3 trail]
[fragment]
// The model itself stays clear.
void main()
{
    vec4 trail = texture(_Trail, vUv);
    float cover = min(trail.a * _Intensity, 1.0) * (1.0 - texture(_Hero, vUv).a);
    oColour = vec4(mix(texture(_Texture, vUv).rgb, trail.rgb / max(trail.a, 0.004), cover), 1);
}
