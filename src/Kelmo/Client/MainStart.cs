using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The first component of the first scene: it adds the client driver to the object that is tagged for it.
/// </summary>
public sealed class MainStart : ScriptComponent
{
    public const string StartTag = "ClientStart";

    /// <summary>The whole first scene.</summary>
    public static void BuildScene()
    {
        var main = new SceneObject(PlatformMsgHandler.ObjectName) { Tag = StartTag };
        main.AddComponent<MainStart>();
    }

    protected override void OnStart()
    {
        if (SceneObject.FindByTag(StartTag) is { } target)
            target.AddComponent<KelmoProxy>();
        else
            ClientLog.Error("No object has the tag {0}: the client does not start.", StartTag);
    }
}
