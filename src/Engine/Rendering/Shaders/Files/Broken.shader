[shader Broken]
tag RenderType = Opaque

[pass 0 main]
cull = off
[vertex]
void main() { gl_Position = _ViewProjection * vec4(ToWorld(Skinned(aPosition)), 1); }
[fragment]
void main() { oColour = vec4(1, 0, 1, 1); }
