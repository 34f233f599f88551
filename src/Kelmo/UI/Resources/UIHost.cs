using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// For programs that show the UI without an installed game: what they make is found like what a game brings along.
/// </summary>
public static class UIHost
{
    public static void AddAtlas(string atlasName, UILib.UIAtlasHolder atlas) =>
        UIResManager.Current.AddAtlas(atlasName, atlas);

    public static void AddShader(Shader shader) => ShaderRegistry.Current.RegisterShader(shader);
}
