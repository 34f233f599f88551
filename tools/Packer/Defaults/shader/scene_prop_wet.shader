[shader Scene/Prop Wet]
queue = 2000
tag RenderType = Opaque
_WetTex = texture white
_WetAmount = number 0
_WetShine = number 0.9
#include scene.glsl
void main() { oColour = Soaked(texture(_WetTex, vWorld.xz * 0.1).r * _WetAmount, _WetShine); }

[pass 0 main]
