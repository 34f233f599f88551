[shader Character/Transparent]
queue = 3000
tag RenderType = Transparent
tag Shadow = Yes
#include character.glsl
void main()
{
    oColour = Shaded();
#ifdef _SHADOW
    if (!IsSeen(oColour.a))
        discard;
#endif
}

[pass 0 main]
blend = alpha   write = on
