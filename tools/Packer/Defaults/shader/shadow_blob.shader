[shader Shadow/Blob]
queue = 2450
tag RenderType = Transparent
#include effect.glsl
void main() { oColour = texture(_Texture, vUv) * vColour; }

[pass 0 main]
blend = alpha   write = off   offset = -1
