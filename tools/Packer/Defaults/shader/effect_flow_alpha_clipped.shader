[shader Effect/Flow Alpha Clipped]
queue = 3000
tag RenderType = Transparent
#include effect_flow.glsl
#include effect_clip.glsl
void main() { oColour = Flowing() * vec4(1, 1, 1, Unclipped()); }

[pass 0 main]
cull = off   blend = alpha   write = off
