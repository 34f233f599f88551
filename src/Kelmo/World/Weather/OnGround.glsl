// For pieces of many splashes or patches, each of which has a square metre of its own.
// Heights of the ground below and around the piece, every 14 metres.
uniform mat4 _GroundHeights;

float Chance() { return fract(sin(dot(floor(aPosition.xz), vec2(12.9898, 78.233))) * 43758.5453); }

vec3 OnGround()
{
    vec2 at = clamp(aPosition.xz / 14.0 + 1.5, 0.0, 2.999);
    ivec2 from = ivec2(at);
    vec2 part = fract(at);
    vec4 heights = mix(_GroundHeights[from.x], _GroundHeights[from.x + 1], part.x);
    vec3 world = ToWorld(aPosition) + vec3(0, mix(heights[from.y], heights[from.y + 1], part.y), 0);
    // A little nearer to the eye, else uneven ground hides them.
    return world + normalize(_CameraPosition.xyz - world) * 0.4;
}
