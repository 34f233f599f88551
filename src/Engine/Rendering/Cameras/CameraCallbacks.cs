namespace Kelmo.Engine;

/// <summary>Calls the scripts of a camera's object, or of a renderer's, that override the callbacks of drawing.</summary>
internal static class CameraCallbacks
{
    public static void BeforeRender(SceneObject owner) =>
        Run(owner, ScriptCallbacks.OnBeforeRender, static script => script.OnBeforeRender());

    public static void AfterRender(SceneObject owner) =>
        Run(owner, ScriptCallbacks.OnAfterRender, static script => script.OnAfterRender());

    public static void Visible(SceneObject owner) =>
        Run(owner, ScriptCallbacks.OnVisible, static script => script.OnVisible());

    public static void Invisible(SceneObject owner) =>
        Run(owner, ScriptCallbacks.OnInvisible, static script => script.OnInvisible());

    /// <summary>Running scripts that take the finished picture, in component order.</summary>
    public static void FindPicturePasses(SceneObject owner, List<ScriptComponent> into)
    {
        foreach (var part in owner.Parts)
            if (part is ScriptComponent { IsRunning: true } script && (script.OwnType.Callbacks & ScriptCallbacks.OnPicture) != 0)
                into.Add(script);
    }

    /// <summary>Callbacks may add and remove components meanwhile.</summary>
    static void Run(SceneObject owner, ScriptCallbacks wanted, Action<ScriptComponent> callback)
    {
        for (var i = 0; i < owner.Parts.Length; i++)
            if (owner.Parts[i] is ScriptComponent { IsRunning: true } script && (script.OwnType.Callbacks & wanted) != 0)
                Guard.Run(script, callback);
    }
}
