[shader Screen/RedScreenEffect]
_Texture = texture white
_Overlay = texture white
_Color = colour 0.8 0.05 0.03 1
_Amount = number 0

[pass 0 flash]
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv);
    vec2 side = abs(vUv - 0.5) * 2;
    float edge = mix(0.25, 1, smoothstep(0.2, 1.3, length(side)));
    oColour = vec4(mix(colour.rgb, _Color.rgb, texture(_Overlay, vUv).r * edge * _Amount), colour.a);
}
