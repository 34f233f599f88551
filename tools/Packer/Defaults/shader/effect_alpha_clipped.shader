[shader Effect/Alpha Clipped]
queue = 3000
tag RenderType = Transparent
#include effect.glsl
#include effect_clip.glsl
void main() { oColour = texture(_Texture, vUv) * vColour * vec4(1, 1, 1, Unclipped()); }

[pass 0 main]
cull = off   blend = alpha   write = off
