[shader Sky]
_Top = colour 0.25 0.45 0.75 1
_Horizon = colour 0.75 0.85 0.92 1
_Ground = colour 0.42 0.42 0.4 1

[pass 0 sky]
cull = off   depth = lessequal   write = off
[shared]
varying vec3 vDirection;
[vertex]
void main()
{
    vec3 seen = vec3(aPosition.x / _Projection[0][0], aPosition.y / _Projection[1][1], -1);
    vDirection = transpose(mat3(_View)) * seen;
    gl_Position = vec4(aPosition.xy, 1, 1);
}
[fragment]
void main()
{
    vec3 direction = normalize(vDirection);
    float up = direction.y;
    vec3 colour = mix(_Horizon.rgb, up > 0 ? _Top.rgb : _Ground.rgb, pow(min(abs(up) * 1.6, 1), up > 0 ? 0.6 : 0.25));
    float sun = max(dot(direction, _SunDirection.xyz), 0);
    oColour = vec4(colour + _SunColour.rgb * (pow(sun, 600) + pow(sun, 12) * 0.15), 1);
}
