[shader Effect/Trail]
queue = 3000
tag RenderType = Transparent
#include effect.glsl
void main() { oColour = texture(_Texture, vUv) * vColour; }

[pass 0 main]
cull = off   blend = add   write = off
