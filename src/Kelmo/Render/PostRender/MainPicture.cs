using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The passes that the main camera's picture goes through, by their class. Each stays with its values when it is switched
/// off. Without a main camera there are none.
/// </summary>
static class MainPicture
{
    static readonly ClientValue<PostRenderEffect?> effect = new(default(PostRenderEffect?));

    /// <summary>What takes the picture through its passes, if anybody has asked for it yet.</summary>
    public static PostRenderEffect? Present => effect.Value.OrNull();

    /// <summary>Gets ready for passes. That stays beside its camera, also when another one became the main one.</summary>
    public static PostRenderEffect? Open()
    {
        if (effect.Value == null && Camera.Main is { } eye)
            effect.Value = eye.SceneObject.FindOrAdd<PostRenderEffect>();
        return Present;
    }

    /// <summary>With all passes and their values.</summary>
    public static void Remove()
    {
        if (Present is not { } present)
            return;
        foreach (var pass in present.SceneObject.Components(typeof(PicturePass)))
            EngineObject.DestroyNow(pass);
        EngineObject.DestroyNow(present);
    }

    /// <summary>The pass, switched off when it is new.</summary>
    public static T? Find<T>()
        where T : PicturePass
    {
        if (Open() is not { } stack)
            return null;
        if (stack.SceneObject.FindComponent<T>() is { } present)
            return present;
        var made = stack.SceneObject.AddComponent<T>();
        made.Enabled = false;
        return made;
    }

    public static T? Switch<T>(bool enable)
        where T : PicturePass
    {
        var pass = Find<T>();
        if (pass != null)
            pass.Enabled = enable;
        return pass;
    }

    /// <summary>None when it was never on.</summary>
    public static T? SwitchOff<T>()
        where T : PicturePass
    {
        if (Present is not { } stack || stack.SceneObject.FindComponent<T>() is not { } pass)
            return null;
        pass.Enabled = false;
        return pass;
    }
}
