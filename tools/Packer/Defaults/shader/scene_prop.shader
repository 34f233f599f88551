[shader Scene/Prop]
queue = 2000
tag RenderType = Opaque
_Veil = number 0
#include scene.glsl
#include scene_sight.glsl
void main()
{
    KeepSightFree(Hiding());
    oColour = Shaded();
}

[pass 0 main]
