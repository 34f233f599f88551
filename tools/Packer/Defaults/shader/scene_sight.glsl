// Opens what stands between the camera and somebody who must be seen. Scripts say where that is: x, y, z, and how many
// metres around it stay free; 0 opens nothing. What is large can be thinned out as a whole by the value _Veil of its
// material.
uniform vec4 _SightTarget;

void KeepSightFree()
{
    vec3 sight = _SightTarget.xyz - _CameraPosition.xyz, here = vWorld - _CameraPosition.xyz;
    float along = dot(here, sight) / max(dot(sight, sight), 0.001);
    float before = (1.0 - along) * length(sight), aside = length(here - sight * along);
    float width = _SightTarget.w * (1.0 + 0.15 * max(before, 0.0));
    float open = max(_Veil, step(aside, width) * step(0.35, before));
    // Cameras elsewhere, such as those of panels, look at somebody else.
    if (length(sight) > 60.0)
        open = _Veil;
    // For the veil a grid of pixels instead of half-transparent ones, which would have to be sorted.
    float threshold = fract(52.9829189 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711056, 0.00583715))));
    if (open > threshold)
        discard;
}
