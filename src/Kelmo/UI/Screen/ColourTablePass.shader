[shader Screen/ColourTablePass]
_Texture = texture white
_Table = texture white
_Measures = vector 0.00390625 0.0625 15 1

[pass 0 table]
[fragment]
vec3 InSquare(vec3 colour, float square)
{
    vec2 place = vec2(square * (_Measures.z + 1) + 0.5 + colour.r * _Measures.z, 0.5 + colour.g * _Measures.z);
    return texture(_Table, place * _Measures.xy).rgb;
}

void main()
{
    vec4 source = texture(_Texture, vUv);
    vec3 colour = clamp(source.rgb, 0, 1);
    float blue = colour.b * _Measures.z, square = min(floor(blue), _Measures.z - 1);
    vec3 graded = mix(InSquare(colour, square), InSquare(colour, square + 1), blue - square);
    oColour = vec4(mix(source.rgb, graded, min(_Measures.w, 1)), source.a);
}
