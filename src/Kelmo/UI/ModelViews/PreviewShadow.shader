[shader Screen/PreviewShadow]
tag Shadow = Yes

[pass 0 shadow]
blend = alpha   write = off   cull = off   stencil = equal 0 increase
[vertex]
uniform mat4 _PreviewGround;
uniform vec4 _PreviewLight;

// Pressed flat on the ground of the first model, where its own height is 0.
void main()
{
    const float FLATTEST = 0.15;
    vec3 world = ToWorld(Skinned(aPosition)), light = _PreviewLight.xyz;
    vec4 height = vec4(_PreviewGround[0].y, _PreviewGround[1].y, _PreviewGround[2].y, _PreviewGround[3].y);
    float fall = dot(height.xyz, light);
    if (abs(fall) < FLATTEST) fall = fall < 0 ? -FLATTEST : FLATTEST;
    gl_Position = _ViewProjection * vec4(world - light / fall * dot(height, vec4(world, 1)), 1);
}
[fragment]
uniform vec4 _PreviewShadowColour;
void main() { oColour = _PreviewShadowColour; }
