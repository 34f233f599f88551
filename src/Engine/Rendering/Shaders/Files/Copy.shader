[shader Copy]
_Texture = texture white

[pass 0 copy]
cull = off   depth = always   write = off
[fragment]
void main() { oColour = texture(_Texture, vUv); }
