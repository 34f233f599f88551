[shader Screen/CharacterShadow]
queue = 2480
tag RenderType = Transparent
_Shape = texture black
_Color = colour 0.5 0.5 0.5 1
_Look = vector 0 0 0 0

[pass 0 shadow]
blend = targetcolour zero   write = off   offset = -1
[shared]
varying vec4 vSlide;
[vertex]
uniform mat4 _Projector;
void main()
{
    vec3 world = ToWorld(Skinned(aPosition));
    vSlide = _Projector * vec4(world, 1);
    gl_Position = _ViewProjection * vec4(world, 1);
}
[fragment]
float At(vec2 place) { return texture(_Shape, place).r; }

void main()
{
    vec2 place = vSlide.xy + vec2(0, _Look.x), soft = max(_Look.yy, _Shape_TexelSize.xy);
    vec2 across = vec2(soft.x, 0), up = vec2(0, soft.y);
    float shape = (At(place) + At(place + across) + At(place - across) + At(place + up) + At(place - up)) / 5;
    shape *= 1 - smoothstep(0.8, 1, vSlide.z);
    oColour = vec4(mix(vec3(1), _Color.rgb, shape * _Color.a), 1);
    if (clamp(vSlide.xyz, 0, 1) != vSlide.xyz)
        discard;
}
