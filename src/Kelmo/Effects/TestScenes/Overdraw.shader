[shader Screen/Overdraw]

[pass 0 layer]
cull = off   depth = always   write = off   blend = add
[vertex]
void main() { gl_Position = _ViewProjection * vec4(ToWorld(Skinned(aPosition)), 1); }
[fragment]
void main() { oColour = vec4(0.1, 0.04, 0.02, 1); }
