[shader Moving/Glow]
queue = 3000

[pass 0 main]
cull = off   blend = add   write = off
[shared]
varying vec4 vColour;
[vertex]
void main()
{
    vColour = aColour;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}
[fragment]
void main() { oColour = vColour; }
