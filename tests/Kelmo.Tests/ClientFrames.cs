using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Lets the managers of a client that was not started as a whole do what they do in each frame.</summary>
sealed class ClientFrames : ScriptComponent
{
    public static void Begin() => EngineObject.Keep(new SceneObject("Driver").AddComponent<ClientFrames>().SceneObject);

    protected internal override void OnFrame() => Client.UpdateManagers();

    protected internal override void OnLate() => Client.UpdateLateManagers();
}
