[shader Scene/Prop]
queue = 2000
tag RenderType = Opaque
_Veil = number 0
_Small = number 0 // 1 for what is too small or thin to hide anybody: it never opens
#include scene.glsl
#include scene_sight.glsl
void main()
{
    oColour = Shaded();
    KeepSightFree(Hiding() * (1.0 - _Small));
}

[pass 0 main]
