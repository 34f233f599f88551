[shader Screen/BlurScreenEffect]
_Texture = texture white

[pass 0 blur]
[fragment]
// Three rings of samples, the outer ones of less weight.
void main()
{
    vec2 reach = vec2(_Texture_TexelSize.x / _Texture_TexelSize.y, 1) * 0.003;
    vec4 sum = texture(_Texture, vUv);
    float weights = 1;
    for (int i = 0; i < 18; i++)
    {
        float ring = float(i / 6 + 1), angle = float(i) * 1.0472 + ring * 0.5, weight = 1.15 - ring * 0.25;
        sum += texture(_Texture, vUv + vec2(cos(angle), sin(angle)) * reach * ring) * weight;
        weights += weight;
    }
    oColour = sum / weights;
}
