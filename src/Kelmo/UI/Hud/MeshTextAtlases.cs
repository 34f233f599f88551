using Kelmo.Engine;
using UILib;

namespace Kelmo;

/// <summary>
/// The atlases of all mesh texts. They stay in memory, and one that is missing once is not looked for again, until there is
/// another file.
/// </summary>
sealed class MeshTextAtlases
{
    readonly Dictionary<string, (ResourceOrigin Origin, MeshTextAtlas? Atlas)> known = new(StringComparer.Ordinal);

    public static MeshTextAtlases Current => ClientParts.Of<MeshTextAtlases>();

    public MeshTextAtlas? Find(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        if (!known.TryGetValue(name, out var found) || !found.Origin.IsCurrent)
            known[name] = found = (
                new ResourceOrigin(PackageLayout.Bundle("ui/atlas/" + name), PackageLayout.Bundle("shaders")), Load(name));
        return found.Atlas;
    }

    static MeshTextAtlas? Load(string name)
    {
        var sprites = LoadSprites(name);
        if (sprites == null || sprites.uiAtlas == null)
            return null;
        var shader = ShaderRegistry.Current.FindOwn("UI/Mesh Text", "UIMeshText.shader");
        return new MeshTextAtlas(sprites, sprites.uiAtlas, new Material(shader) { MainTexture = sprites.uiAtlas });
    }

    static UIAtlasHolder? LoadSprites(string name)
    {
        try
        {
            return UIResManager.Current.LoadAtlas(name);
        }
        catch (FileNotFoundException)
        {
            // The log tells already.
            return null;
        }
    }
}
