[shader Screen/WhiteShape]
tag Shadow = Yes

[pass 0 shape]
cull = off
[vertex]
void main() { gl_Position = _ViewProjection * vec4(ToWorld(Skinned(aPosition)), 1); }
[fragment]
void main() { oColour = vec4(1); }
