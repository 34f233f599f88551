[shader Screen/FogPass]
_Texture = texture white
_Depth = texture white
_Color = colour 1 1 1 1
_Distance = vector 40 0.01 0 1
_Height = vector 220 0.1 0 1
_Smoothing = number 0

[shared]
const vec3 GREY = vec3(0.299, 0.587, 0.114);

vec4 At(vec2 offset) { return texture(_Texture, vUv + offset * _Texture_TexelSize.xy); }

// Where brightness jumps between four neighbours, the way along that edge: mixed along it, steps become slopes. Else 0.
vec2 Edge(float a, float b, float c, float d)
{
    if (max(max(a, b), max(c, d)) - min(min(a, b), min(c, d)) < 0.06) return vec2(0);
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    return clamp(along / (min(abs(along.x), abs(along.y)) + 0.01), -6, 6);
}

[pass 0 fog]
[fragment]
#include Seen.glsl

vec4 Smooth()
{
    float a = dot(At(vec2(-0.5, -0.5)).rgb, GREY), b = dot(At(vec2(0.5, -0.5)).rgb, GREY);
    float c = dot(At(vec2(-0.5, 0.5)).rgb, GREY), d = dot(At(vec2(0.5, 0.5)).rgb, GREY);
    vec2 along = Edge(a, b, c, d);
    if (along == vec2(0)) return At(along);
    return (At(along * -0.5) + At(along * -0.17) + At(along * 0.17) + At(along * 0.5)) * 0.25;
}

// x where it begins, y how fast it thickens, z whether evenly, w whether at all.
float Thickness(vec4 line, float way)
{
    float fog = max(way, 0) * line.y;
    return line.w * (line.z > 0.5 ? min(fog, 1) : 1 - exp(-fog));
}

void main()
{
    vec4 colour = _Smoothing > 0.5 ? Smooth() : At(vec2(0));
    float depth = texture(_Depth, vUv).r;
    vec3 way = transpose(mat3(_View)) * Seen(depth);
    float distant = Thickness(_Distance, length(way) - _Distance.x);
    float low = Thickness(_Height, _Height.x - _CameraPosition.y - way.y);

    // Fog has an end upwards: the sky shows above it. And nobody sees fog before their own nose.
    if (depth == 1) distant *= 1 - smoothstep(0, 0.4, normalize(way).y);
    low *= clamp(length(way) / max(_Distance.x, 0.01), 0, 1);
    oColour = vec4(mix(colour.rgb, _Color.rgb, 1 - (1 - distant) * (1 - low)), colour.a);
}

[pass 1 smooth]
[fragment]
// For pictures without fog, which have to be quick.
float Brightness(int x, int y) { return dot(min(texelFetch(_Texture, ivec2(x, y), 0).rgb, 1), GREY); }

void main()
{
    ivec2 here = ivec2(gl_FragCoord.xy), low = max(here - 1, 0), high = min(here + 1, ivec2(_Texture_TexelSize.zw) - 1);
    float a = Brightness(low.x, low.y), b = Brightness(high.x, low.y);
    float c = Brightness(low.x, high.y), d = Brightness(high.x, high.y);
    vec2 along = Edge(a, b, c, d);
    oColour = texelFetch(_Texture, here, 0);
    if (along != vec2(0)) oColour = (min(At(along * -0.12), 1) + min(At(along * 0.12), 1)) * 0.5;
}
