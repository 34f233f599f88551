[shader Monster/Standard]
queue = 2000
tag RenderType = Opaque
#include character.glsl
void main()
{
    oColour = Shaded();
    if (!IsSeen(oColour.a))
        discard;
    oColour.a = 1.0;
}

[pass 0 main]
