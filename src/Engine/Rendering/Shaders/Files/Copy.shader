[shader Copy]
_Texture = texture white

[pass 0 copy]
cull = off   depth = always   write = off
[shared]
varying vec2 vUv;
[vertex]
void main()
{
    vUv = aPosition.xy * 0.5 + 0.5;
    gl_Position = vec4(aPosition.xy, 0, 1);
}
[fragment]
void main() { oColour = texture(_Texture, vUv); }
