[shader Character/Dissolve]
queue = 2450
tag RenderType = Opaque
_DissolveAmount = number 0
_DissolveEdge = vector 0.12 1 0.62 0.2
#include character.glsl
// The amount runs from 0, whole, to 1, gone; the edge holds width and colour.
float Grain(vec2 at)
{
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, fract(at));
    vec4 corners = fract(sin(vec4(0, 1, 57, 58) + dot(cell, vec2(1, 57))) * 43758.5453);
    return mix(mix(corners.x, corners.y, part.x), mix(corners.z, corners.w, part.x), part.y);
}

void main()
{
    // First: the mip level of a pixel follows from its neighbours, which must still be there.
    vec4 colour = Shaded();
    float grain = 0.7 * Grain(vBody.xy * 11.0 + vBody.zz * 8.0) + 0.3 * Grain(vBody.yx * 31.0 - vBody.zz * 23.0);
    float left = grain * 0.98 + 0.01 - _DissolveAmount;
    if (left < 0.0 || !IsSeen(colour.a))
        discard;
    float edge = smoothstep(0.0, max(_DissolveEdge.x * min(_DissolveAmount * 8.0, 1.0), 0.001), left);
    oColour = vec4(mix(_DissolveEdge.yzw, colour.rgb, edge), 1.0);
}

[pass 0 main]
