/*
 * Sorts the reference components of a view into one list per kind in a single walk at
 * construction, so callers get finished lists, and parts added to the view later are not in them.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The assets that an object and everything below it name, inactive parts included.</summary>
sealed class ViewReferences
{
    public ViewReferences(SceneObject view)
    {
        foreach (var component in view.ComponentsBelow<ScriptComponent>(true))
        {
            // Script components of other kinds match no case and are passed over.
            switch (component)
            {
                case UILib.SpriteReference sprite:
                    Sprites.Add(sprite);
                    break;
                case UILib.TextureReference texture:
                    Textures.Add(texture);
                    break;
                case UILib.StaticFontReference font:
                    StaticFonts.Add(font);
                    break;
                case UILib.DynamicFontReference font:
                    DynamicFonts.Add(font);
                    break;
            }
        }
    }

    public List<UILib.SpriteReference> Sprites { get; } = [];

    public List<UILib.TextureReference> Textures { get; } = [];

    public List<UILib.StaticFontReference> StaticFonts { get; } = [];

    /// <summary>These fonts are there at once and not counted.</summary>
    public List<UILib.DynamicFontReference> DynamicFonts { get; } = [];

    /// <summary>
    /// Leaves out DynamicFonts: 2 sprites, 1 texture and 3 dynamic fonts give 3, not 6.
    /// </summary>
    public int Count => Sprites.Count + Textures.Count + StaticFonts.Count;
}
