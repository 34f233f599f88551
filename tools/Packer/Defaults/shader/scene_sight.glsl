// Opens what stands between the camera and somebody who must be seen. Scripts say where that is: x, y, z, and how many
// metres above and below stay free, and half as many beside; 0 opens nothing. What is large can be thinned out as a whole by
// the value _Veil of its material.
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
    vec3 place = vWorld - _CameraPosition.xyz, sight = _SightTarget.xyz - _CameraPosition.xyz, here = FromSight(place, sight);
    // People are upright: what is beside them counts double.
    float sideways = dot(place, vec3(sight.z, 0, -sight.x)) / max(length(sight.xz), 0.001);
    float aside = sqrt(here.z * here.z + 3.0 * sideways * sideways) / max(_SightTarget.w * here.x, 0.001);
    return (1.0 - smoothstep(0.85, 1.0, aside)) * step(0.35, here.y);
}

// Last: the mip level of a pixel follows from its neighbours, which must still be there.
void KeepSightFree(float open)
{
#ifndef _SHADOW // which stays
    // Cameras elsewhere, such as those of panels, look at somebody else.
    if (_SightTarget.w <= 0.0 || length(_SightTarget.xyz - _CameraPosition.xyz) > 60.0)
        open = 0.0;
    // A grid of pixels instead of half-transparent ones, which would have to be sorted.
    float threshold = fract(52.9829189 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711056, 0.00583715))));
    if (max(_Veil, open) > threshold)
        discard;
#endif
}
