using Kelmo.Engine;

namespace Kelmo;

/// <summary>Tells the client what the engine tells its components.</summary>
public sealed class KelmoProxy : ScriptComponent
{
    protected override void OnCreated()
    {
        Keep(SceneObject);
        Client.Current.Create();
    }

    protected override void OnFrame() => Client.Current.RunFrame();

    protected override void OnLate() => Client.Current.RunLate();

    /// <summary>The same function for both: it is not told which.</summary>
    protected override void OnPause(bool isPaused) => ScriptHost.Current?.CallFunction("Game.Pause");

    protected override void OnQuit() => Client.Current.End();
}
