// Opens what stands between the camera and somebody who must be seen. Scripts say where that is: x, y, z, and how many
// metres around it stay free; 0 opens nothing. What is large can be thinned out as a whole by the value _Veil of its
// material.
uniform vec4 _SightTarget;

// Where a place lies from the camera's sight: its share of the way, then metres before somebody, and aside.
vec3 FromSight(vec3 place, vec3 sight)
{
    float along = dot(place, sight) / max(dot(sight, sight), 0.001);
    return vec3(along, (1.0 - along) * length(sight), length(place - sight * along));
}

// 1 where something would hide that somebody.
float Hiding()
{
    vec3 here = FromSight(vWorld - _CameraPosition.xyz, _SightTarget.xyz - _CameraPosition.xyz);
    return step(here.z, _SightTarget.w * here.x) * step(0.35, here.y);
}

// Trees lose their whole crown: half of one would look bitten. Seen from above, for those up to 9 metres before somebody.
float HidingCrown()
{
    const vec3 level = vec3(1, 0, 1);
    const float stump = 0.8;
    vec3 foot = FromSight((vFoot - _CameraPosition.xyz) * level, (_SightTarget.xyz - _CameraPosition.xyz) * level);
    return smoothstep(1.9, 1.7, foot.z) * step(0.35, foot.y) * step(foot.y, 9.0) * step(stump, vWorld.y - vFoot.y);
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
