[shader UI/PostUIBlur]
keywords = FAST_BLUR
_BlurFactor = number 1
_Luminance = number 1
#include UIEffect.glsl
#ifdef FAST_BLUR
const int points = 16;
#else
const int points = 64;
#endif

void main()
{
    // Along a spiral, so that they lie evenly.
    vec2 reach = Unit() * _BlurFactor * 5.0;
    vec4 sum = vec4(0.0);
    float weights = 0.0;
    for (int i = 0; i < points; i++)
    {
        float distance = sqrt((float(i) + 0.5) / float(points)), angle = float(i) * 2.39996;
        float weight = exp(-2.5 * distance * distance);
        sum += Near(vUv + vec2(cos(angle), sin(angle)) * distance * reach) * weight;
        weights += weight;
    }

    Show(vec4(sum.rgb / max(sum.a, 1e-4) * _Luminance, sum.a / weights) * vColour);
}

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha
