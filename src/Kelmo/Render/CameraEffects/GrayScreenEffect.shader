[shader Screen/GrayScreenEffect]
_Texture = texture white
_Amount = number 1
_Brightness = number 1

[pass 0 grey]
[fragment]
void main()
{
    vec4 colour = texture(_Texture, vUv);
    float grey = dot(colour.rgb, vec3(0.299, 0.587, 0.114)) * _Brightness;
    oColour = vec4(mix(colour.rgb, vec3(grey), _Amount), colour.a);
}
