[shader Scene/Ground Transparent]
queue = 3000
tag RenderType = Transparent
#include scene.glsl
void main() { oColour = Shaded(); }

[pass 0 main]
blend = alpha   write = on
