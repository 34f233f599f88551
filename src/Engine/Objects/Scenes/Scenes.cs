namespace Kelmo.Engine;

/// <summary>Loads scenes by name. Who owns the content says how a scene is filled.</summary>
public static class Scenes
{
    public static SceneHandle Active => Runtime.Current.Scenes.Active.Handle;

    public static string ActiveName => Runtime.Current.Scenes.Active.Name;

    /// <summary>
    /// Makes a scene loadable. <paramref name="fill"/> creates its objects; a second one for a name replaces the first.
    /// </summary>
    public static void Provide(string name, Action fill) => Runtime.Current.Scenes.Provide(name, fill);

    public static void Withdraw(string name) => Runtime.Current.Scenes.Withdraw(name);

    /// <summary>Replaces everything that is not kept, at once.</summary>
    public static void Load(string name) => Runtime.Current.Scenes.Load(name);

    /// <summary>
    /// Replaces everything that is not kept, at the start of a later frame: scenes of bundles are prepared first.
    /// </summary>
    public static AsyncOperation LoadAsync(string name) => Runtime.Current.Scenes.LoadLater(name);
}
