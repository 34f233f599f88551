[shader Screen/ShadowGround]

[pass 0 nothing]
write = off   colours = none
[vertex]
void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
[fragment]
void main() { }
