[shader Screen/DepthOfFieldPass]
_Texture = texture white
_Blurred = texture black
_Depth = texture white
_Focus = number 5
_Sharpness = number 0.5
_Step = number 1

[shared]
vec4 Line(vec2 way)
{
    way *= _Texture_TexelSize.xy * _Step;
    vec4 sum = texture(_Texture, vUv) * 0.4;
    sum += (texture(_Texture, vUv + way) + texture(_Texture, vUv - way)) * 0.2;
    return sum + (texture(_Texture, vUv + way * 2) + texture(_Texture, vUv - way * 2)) * 0.1;
}

[pass 0 upright]
[fragment]
void main() { oColour = Line(vec2(0, 1)); }

[pass 1 across]
[fragment]
void main() { oColour = Line(vec2(1, 0)); }

[pass 2 combine]
[fragment]
#include Seen.glsl

// A point at twice the distance of what is in focus is as blurred as a lens of middling range makes it.
void main()
{
    float away = -Seen(texture(_Depth, vUv).r).z;
    float blur = abs(away - _Focus) / max(away, _CameraPlanes.x) * (1 - _Sharpness) * 4;
    oColour = mix(texture(_Texture, vUv), texture(_Blurred, vUv), clamp(blur - 0.2, 0, 1));
}
