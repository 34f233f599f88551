queue = 3000
tag RenderType = Transparent
_Texture = texture white
_Color = colour 1 1 1 1

[shared]
varying vec4 vColour;
varying vec2 vUv;
varying vec2 vPoint;
// Where the own picture ends in the texture: left, bottom, right, top. Nothing when others need not be kept out.
varying vec4 vArea;
// 1 when the picture's edge goes on beyond it, 0 for a character, which ends there.
varying float vGoesOn;

[vertex]
void main()
{
    vPoint = aPosition.xy;
    vUv = aUv0.xy;
    vArea = vec4(aUv1.xy, aUv2.xy);
    vGoesOn = aUv1.z;
    vColour = aColour * _Color;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}

[fragment]
// The way in the texture that is one unit of the canvas.
vec2 Unit()
{
    return fwidth(vUv) / max(fwidth(vPoint), vec2(1e-6));
}

// A number from 0 to 1 that looks like chance.
float Chance(vec2 at)
{
    return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453);
}

// A point of the own picture, its colours weighted with its alpha, so that such points can be added up.
vec4 Near(vec2 uv)
{
    vec2 rim = _Texture_TexelSize.xy * 0.5;
    vec2 inside = clamp(uv, vArea.xy + rim, vArea.zw - rim);
    vec4 colour = textureLod(_Texture, inside, 0.0);
    bool isIn = uv == clamp(uv, vArea.xy, vArea.zw);
    return vec4(colour.rgb * colour.a, colour.a) * (isIn ? 1.0 : vGoesOn);
}

void Show(vec4 colour)
{
    oColour = colour;
    oColour.a *= ClipUi(vPoint);
    // Transparent pixels must not count where the stencil is written.
    if (oColour.a < 0.002) discard;
}
