[shader Effect/Flow Alpha]
queue = 3000
tag RenderType = Transparent
#include effect_flow.glsl
void main() { oColour = Flowing(); }

[pass 0 main]
cull = off   blend = alpha   write = off
