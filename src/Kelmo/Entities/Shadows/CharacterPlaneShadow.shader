[shader Screen/CharacterPlaneShadow]
tag Shadow = Yes

[pass 0 shadow]
blend = alpha   write = off   cull = off   offset = -2   stencil = equal 0 increase
[vertex]
uniform vec4 _PlaneShadowGround;
uniform vec4 _PlaneShadowLight;

void main()
{
    const float LIFT = 0.02, FLATTEST = 0.15;
    vec3 world = ToWorld(Skinned(aPosition)), normal = _PlaneShadowGround.xyz, light = _PlaneShadowLight.xyz;
    float fall = dot(normal, light);

    // Light along the ground would throw shadows without end.
    if (abs(fall) < FLATTEST) { light += normal * ((fall < 0 ? -FLATTEST : FLATTEST) - fall); fall = dot(normal, light); }
    world -= light / fall * (dot(normal, world) + _PlaneShadowGround.w - LIFT);
    gl_Position = _ViewProjection * vec4(world, 1);
}
[fragment]
uniform vec4 _PlaneShadowColour;
void main() { oColour = _PlaneShadowColour; }
