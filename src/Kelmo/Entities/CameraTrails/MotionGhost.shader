[shader Screen/MotionGhost]
_Texture = texture white
_Trail = texture black
_Hero = texture black
_Color = colour 1 1 1 1
_Shift = vector 0 0 0 0
_Kept = number 0.97
_Fresh = number 0

[pass 0 gather]
[fragment]
// A little is taken off too, since small numbers are rounded to what they were.
void main()
{
    vec4 fresh = texture(_Texture, vUv) * _Fresh;
    vec4 old = max(texture(_Trail, vUv + _Shift.xy) * _Kept - 0.003, 0.0);
    oColour = fresh + old * (1.0 - fresh.a);
}

[pass 1 trail]
[fragment]
// Not over the model where it was seen last.
void main()
{
    vec4 trail = texture(_Trail, vUv);
    vec3 colour = trail.rgb / max(trail.a, 0.004) * _Color.rgb;
    float cover = trail.a * _Color.a * (1.0 - min(texture(_Hero, vUv).a * 20.0, 1.0));
    oColour = vec4(mix(texture(_Texture, vUv).rgb, colour, cover), 1);
}
