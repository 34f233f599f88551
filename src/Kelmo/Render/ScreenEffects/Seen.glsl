// What has that depth at this pixel, as its camera sees it: x to the right, y up, z backwards.
vec3 Seen(float depth)
{
    vec3 place = vec3(vUv, depth) * 2 - 1;
    float z = (_Projection[3][2] - place.z * _Projection[3][3]) / (place.z * _Projection[2][3] - _Projection[2][2]);
    return vec3(place.xy * (z * _Projection[2][3] + _Projection[3][3]) / vec2(_Projection[0][0], _Projection[1][1]), z);
}
