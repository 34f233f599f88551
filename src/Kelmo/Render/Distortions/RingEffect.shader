[shader Screen/RingEffect]
_Texture = texture white
_Centre = vector 0.5 0.5 0 0
_Radius = number 0
_WaveSize = number 0.2
_Shape = vector 1 1.5 0.01 0

[shared]
const float TURN = 6.2831853;

vec2 Ratio() { return vec2(_Texture_TexelSize.z / _Texture_TexelSize.w, 1); }

// How far behind the front a point lies, in heights of the picture.
float Behind(vec2 point) { return _Radius - length((point - _Centre.xy) * Ratio()); }

vec2 Pushed(vec2 point, float push)
{
    vec2 way = (point - _Centre.xy) * Ratio();
    return point - way / max(length(way), 0.0001) / Ratio() * push;
}

[pass 0 swell]
[fragment]
void main()
{
    float width = clamp(_WaveSize, 0.001, 0.5), part = clamp(Behind(vUv) / width, 0, 1);
    oColour = texture(_Texture, Pushed(vUv, sin(part * TURN) * (1 - part) * width * 0.15));
}

[pass 1 waves]
[shared]
varying vec2 vFrom;
[vertex]
void main()
{
    vec2 point = aPosition.xy * 0.5 + 0.5;
    float behind = Behind(point), size = clamp(_WaveSize, 1, 1000);
    float push = behind > 0 ? sin(behind * size) * exp(behind * -3) * 1.2 / size : 0.0;
    vFrom = Pushed(point, push);
    gl_Position = vec4(aPosition.xy, 0, 1);
}
[fragment]
void main() { oColour = texture(_Texture, vFrom); }

[pass 2 front]
[fragment]
void main()
{
    float behind = Behind(vUv), part = behind * clamp(_WaveSize, 1, 1000) / TURN;
    float push = behind > 0 && part < 1 ? pow(1 - part, max(_Shape.y, 0.01)) * _Shape.x * 0.03 : 0.0;
    oColour = texture(_Texture, Pushed(vUv, push));
}

[pass 3 lens]
[shared]
varying vec2 vFrom;
[vertex]
void main()
{
    vec2 point = aPosition.xy * 0.5 + 0.5, inside = min(point, 1 - point);
    float part = 1 - min(abs(Behind(point)) / clamp(_WaveSize, 0.001, 10), 1);
    float push = pow(part, max(_Shape.y, 0.01)) * _Shape.x * 0.08;
    push *= smoothstep(0, max(_Shape.z, 0.0001), min(inside.x, inside.y));
    vFrom = Pushed(point, push);
    gl_Position = vec4(aPosition.xy, 0, 1);
}
[fragment]
void main() { oColour = texture(_Texture, vFrom); }
