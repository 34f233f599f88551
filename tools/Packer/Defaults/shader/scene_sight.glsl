// Opens what stands between the camera and somebody who must be seen. Scripts say where that is: x, y, z, and how many
// metres around it stay free; 0 opens nothing. What is large can be thinned out as a whole by the value _Veil of its
// material.
uniform vec4 _SightTarget;

// How far something open is where it would hide that somebody.
float Hiding()
{
    vec3 sight = _SightTarget.xyz - _CameraPosition.xyz, here = vWorld - _CameraPosition.xyz;
    float along = dot(here, sight) / max(dot(sight, sight), 0.001);
    float before = (1.0 - along) * length(sight), aside = length(here - sight * along);
    return step(aside, _SightTarget.w * along) * step(0.35, before);
}

// Trees lose their whole crown: half of one would look bitten.
float HidingCrown()
{
    vec2 sight = _SightTarget.xz - _CameraPosition.xz, foot = vFoot.xz - _CameraPosition.xz;
    float along = dot(foot, sight) / max(dot(sight, sight), 0.001);
    float before = (1.0 - along) * length(sight), aside = length(foot - sight * along);
    return smoothstep(1.9, 1.7, aside) * step(0.35, before) * step(before, 6.0) * step(0.8, vWorld.y - vFoot.y);
}

void KeepSightFree(float open)
{
    // Cameras elsewhere, such as those of panels, look at somebody else.
    if (_SightTarget.w <= 0.0 || length(_SightTarget.xyz - _CameraPosition.xyz) > 60.0)
        open = 0.0;
    // A grid of pixels instead of half-transparent ones, which would have to be sorted.
    float threshold = fract(52.9829189 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711056, 0.00583715))));
    if (max(_Veil, open) > threshold)
        discard;
}
