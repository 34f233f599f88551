[shader Unrolled]
_Around = cube

[pass 0 unroll]
cull = off   depth = always   write = off
[fragment]
void main()
{
    float around = (vUv.x - 0.5) * 6.2831853;
    float up = (vUv.y - 0.5) * 3.1415927;
    oColour = texture(_Around, vec3(sin(around) * cos(up), sin(up), cos(around) * cos(up)));
}
