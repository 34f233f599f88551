[shader UI/Text Outline]
queue = 3000
tag RenderType = Transparent
_Texture = texture white
_Color = colour 1 1 1 1
_OutlineColor = colour 1 1 1 1
_OutlineWidth = number 0.5

[pass 0 main]
cull = off   depth = lessequal   write = off   blend = alpha

[shared]
varying vec4 vColour;
varying vec2 vUv;
varying vec2 vPoint;
// Where the character ends in the texture: left, bottom, right, top. Nothing for a text without room for an outline.
varying vec4 vArea;

[vertex]
void main()
{
    vPoint = aPosition.xy;
    vUv = aUv0.xy;
    vArea = vec4(aUv1.xy, aUv2.xy);
    vColour = aColour * _Color;
    gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1);
}

[fragment]
float Cover(vec2 uv)
{
    bool isOwn = uv.x >= vArea.x && uv.y >= vArea.y && uv.x <= vArea.z && uv.y <= vArea.w;
    return isOwn ? texture(_Texture, uv).a : 0.0;
}

void main()
{
    if (vArea.x == vArea.z)
    {
        oColour = texture(_Texture, vUv) * vColour;
    }
    else
    {
        vec2 unit = fwidth(vUv) / max(fwidth(vPoint), vec2(1e-6));
        float around = 0.0;
        for (int i = 0; i < 16; i++)
        {
            float angle = float(i) * 0.785398, reach = i < 8 ? 1.0 : 0.5;
            around = max(around, Cover(vUv + vec2(cos(angle), sin(angle)) * unit * _OutlineWidth * reach));
        }

        float own = Cover(vUv) * vColour.a, outline = around * _OutlineColor.a * vColour.a;
        oColour.a = own + outline * (1.0 - own);
        oColour.rgb = mix(_OutlineColor.rgb, vColour.rgb, own / max(oColour.a, 1e-4));
    }

    oColour.a *= ClipUi(vPoint);
    if (oColour.a < 0.002) discard;
}
