[shader Village/SunDepth]

[pass 0 depth]
cull = off   colours = none
for RenderType = Opaque
[vertex]
void main() { gl_Position = _ViewProjection * vec4(ToWorld(Skinned(aPosition)), 1); }
[fragment]
void main() { }
