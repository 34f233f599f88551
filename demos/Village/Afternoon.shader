[shader Village/Afternoon]
_Texture = texture white

[pass 0 grade]
[fragment]
const vec3 GREY = vec3(0.3, 0.59, 0.11);

vec3 At(vec2 offset) { return texture(_Texture, vUv + offset * _Texture_TexelSize.xy).rgb; }

// Where brightness jumps, mixes along the edge: steps become slopes.
vec3 Smooth()
{
    vec3 middle = At(vec2(0));
    float a = dot(At(vec2(-0.5, -0.5)), GREY), b = dot(At(vec2(0.5, -0.5)), GREY);
    float c = dot(At(vec2(-0.5, 0.5)), GREY), d = dot(At(vec2(0.5, 0.5)), GREY);
    if (max(max(a, b), max(c, d)) - min(min(a, b), min(c, d)) < 0.06) return middle;
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.01), -6, 6);
    return (At(along * -0.5) + At(along * -0.17) + At(along * 0.17) + At(along * 0.5)) * 0.25;
}

void main()
{
    vec3 colour = Smooth();
    float grey = dot(colour, GREY);
    colour = mix(vec3(grey), colour, 1.08) * mix(vec3(0.94, 0.97, 1.06), vec3(1.07, 1.01, 0.92), grey);
    colour = mix(colour, colour * colour * (3 - 2 * colour), 0.3);
    vec2 side = vUv - 0.5;
    oColour = vec4(colour * (1 - dot(side, side) * 0.6), 1);
}
