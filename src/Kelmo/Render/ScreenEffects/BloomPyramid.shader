[shader Screen/BloomPyramid]
_Texture = texture white
_Picture = texture black
_SampleScale = number 1
_Threshold = vector 1 1 0 25000
_Intensity = number 1
_AddColour = colour 0 0 0 0
_Most = number 60000
_Dark = vector 0 0 0 0
_Middle = vector 0 0 0 0
_Bright = vector 0 0 0 0

[shared]
vec3 At(vec2 side, vec2 offset) { return texture(_Texture, vUv + side * offset).rgb; }

vec3 Four(vec2 side)
{
    return (At(side, vec2(1)) + At(side, vec2(-1)) + At(side, vec2(1, -1)) + At(side, vec2(-1, 1))) * 0.25;
}

// What lies above the threshold. Half floats end at 65504, and infinity would black out the whole glow.
vec4 Glowing(vec3 colour)
{
    colour = min(colour, vec3(min(_Most, 60000.0)));
    float level = max(colour.r, max(colour.g, colour.b));
    float soft = clamp(level - _Threshold.y, 0.0, _Threshold.z);
    return vec4(colour * max(soft * soft * _Threshold.w, level - _Threshold.x) / max(level, 0.0001), 1);
}

vec4 Combined(vec3 grade)
{
    vec4 picture = texture(_Picture, vUv);
    vec3 glow = texture(_Texture, vUv).rgb;
    glow += _AddColour.rgb * dot(glow, vec3(0.299, 0.587, 0.114));
    return vec4(picture.rgb + glow * _Intensity + grade, picture.a);
}

[pass 0 bright]
[fragment]
void main() { oColour = Glowing(Four(_Texture_TexelSize.xy)); }

[pass 1 bright fast]
[fragment]
void main() { oColour = Glowing(texture(_Texture, vUv).rgb); }

[pass 2 down]
[fragment]
void main() { oColour = vec4(Four(_Texture_TexelSize.xy), 1); }

[pass 3 down fast]
[fragment]
void main() { oColour = vec4(texture(_Texture, vUv).rgb, 1); }

[pass 4 up]
blend = one one
[fragment]
void main()
{
    vec2 side = _Texture_TexelSize.xy * _SampleScale;
    vec3 cross = At(side, vec2(1, 0)) + At(side, vec2(-1, 0)) + At(side, vec2(0, 1)) + At(side, vec2(0, -1));
    oColour = vec4(Four(side) * 0.25 + cross * 0.125 + At(side, vec2(0)) * 0.25, 0);
}

[pass 5 up fast]
blend = one one
[fragment]
void main() { oColour = vec4(Four(_Texture_TexelSize.xy * _SampleScale * 0.5), 0); }

[pass 6 combine]
[fragment]
void main() { oColour = Combined(vec3(0)); }

[pass 10 combine graded]
[fragment]
void main()
{
    float light = clamp(dot(texture(_Picture, vUv).rgb, vec3(0.299, 0.587, 0.114)), 0, 1);
    oColour = Combined(mix(mix(_Dark.rgb, _Middle.rgb, min(light * 2, 1)), _Bright.rgb, max(light * 2 - 1, 0)));
}
