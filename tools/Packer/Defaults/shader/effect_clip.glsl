uniform vec4 _ClipRect;
uniform float _ClipEdge;

// 1 within the rectangle of the world, falling to 0 at its edge.
float Unclipped()
{
    vec2 within = min(vWorld.xy - _ClipRect.xy, _ClipRect.zw - vWorld.xy);
    return clamp(min(within.x, within.y) / max(_ClipEdge, 1e-5), 0.0, 1.0);
}

