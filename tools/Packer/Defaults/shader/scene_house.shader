[shader Scene/House]
queue = 2000
tag RenderType = Opaque
_Veil = number 0
#include scene.glsl
#include scene_sight.glsl
void main()
{
    oColour = Shaded();
    KeepSightFree(Hiding());
}

[pass 0 main]
