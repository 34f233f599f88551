[shader Scene/Plant]
queue = 2000
tag RenderType = Opaque
_Veil = number 0
_Small = number 0 // as of props
_Crown = vector 0 0 0 0 // of a tree, in metres: where its crown begins, how far it reaches from the trunk, and where it ends
#include scene.glsl
#include scene_sight.glsl
// A tree loses its whole crown, also when it stands beside: half of one would look bitten. Near the camera it fills much of
// the picture, and goes a metre before it would hide somebody, or it would flash at the lower edge.
float HidingCrown()
{
    if (_Crown.z <= 0.0 || _SightTarget.w <= 0.0)
        return 0.0;
    const vec3 level = vec3(1, 0, 1);
    vec3 eye = _CameraPosition.xyz, foot = FromSight((vFoot.xyz - eye) * level, (_SightTarget.xyz - eye) * level);
    vec3 crown = _Crown.xyz * vFoot.w;
    float reach = crown.y + 1.0 - foot.x, sight = mix(eye.y, _SightTarget.y, foot.x) - vFoot.y;
    // Low branches also cover whoever stands before the trunk, as far as they reach.
    float before = (_Crown.x < 0.7 ? 1.0 : 0.4) * crown.y;
    return (1.0 - smoothstep(reach - 0.1, reach + 0.1, foot.z)) * step(-before, foot.y) * step(sight, crown.z + 1.0);
}

void main()
{
    oColour = Shaded();
    bool isStump = _Crown.z > 0.0 && vWorld.y - vFoot.y < _Crown.x * vFoot.w;
    if (!isStump)
        KeepSightFree(max(Hiding() * (1.0 - _Small), HidingCrown()));
}

[pass 0 main]
