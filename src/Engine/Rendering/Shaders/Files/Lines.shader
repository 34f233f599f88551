[shader Lines]
queue = 3000
_Color = colour 1 1 1 1

[pass 0 lines]
cull = off   depth = always   write = off   blend = alpha
[shared]
varying vec4 vColour;
[vertex]
void main()
{
    vColour = aColour * _Color;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}
[fragment]
void main() { oColour = vColour; }
