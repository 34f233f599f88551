[shader Screen/CellQuadScatter]
queue = 2450
tag RenderType = Cutout
_Texture = texture white
_Color = colour 1 1 1 1

[pass 0 main]
cull = off
[shared]
varying vec3 vWorld;
varying vec2 vUv;
varying float vHeight;
[vertex]
// aUv1: how freely the corner moves, how far, and when. aUv2: how strongly (1 at rest), and how fast. Angles in degrees.
void main()
{
    vWorld = ToWorld(aPosition);
    float time = _Time.y * radians(aUv2.y) + radians(aUv1.z) + vWorld.x * 0.4, stir = max(aUv2.x - 1.0, 0.0);
    float bend = sin(time) * 0.5 + stir * (1.5 + sin(time * 6.0));
    vWorld += vec3(0.8, -0.25 * stir, 0.6) * bend * aUv1.y * aUv1.x;
    vHeight = aTangent.x;
    vUv = aUv0.xy;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv) * _Color;
    if (colour.a < 0.5) discard;
    // Lit like the ground below, and darker between the stems.
    oColour = vec4(Fogged(colour.rgb * Sunlit(vec3(0, 1, 0)) * mix(0.6, 1.0, vHeight), vWorld), 1);
}
