using Kelmo.Engine;

namespace Kelmo;

/// <summary>For cameras that draw a mirrored picture: they see the other side of every face.</summary>
public sealed class AvatarReflectionCamHelper : ScriptComponent
{
    bool wasInverted;

    protected override void OnBeforeRender() => (wasInverted, Graphics.InvertCulling) = (Graphics.InvertCulling, true);

    protected override void OnAfterRender() => Graphics.InvertCulling = wasInverted;
}
