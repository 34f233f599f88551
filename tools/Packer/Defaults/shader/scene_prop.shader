[shader Scene/Prop]
queue = 2000
tag RenderType = Opaque
#include scene.glsl
void main() { oColour = Shaded(); }

[pass 0 main]
