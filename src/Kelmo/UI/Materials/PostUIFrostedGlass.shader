[shader UI/PostUIFrostedGlass]
_Scale = number 2
#include UIEffect.glsl
void main()
{
    // Each grain of the glass shows some other places around it.
    vec2 unit = Unit(), grain = floor(vUv / unit / 1.5);
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 4; i++)
    {
        float angle = Chance(grain + float(i)) * 6.2832, distance = sqrt(Chance(grain.yx - float(i)));
        sum += Near(vUv + vec2(cos(angle), sin(angle)) * distance * unit * _Scale);
    }

    Show(vec4(sum.rgb / max(sum.a, 1e-4), sum.a / 4.0) * vColour);
}

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha
