[shader Effect/Flow Add]
queue = 3000
tag RenderType = Transparent
#include effect_flow.glsl
void main() { oColour = Flowing(); }

[pass 0 main]
cull = off   blend = add   write = off
