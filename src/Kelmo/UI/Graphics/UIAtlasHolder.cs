/*
 * Keeps an atlas texture with its sprites and finds a sprite by name. Register ties Read to a type
 * name when the module loads, and Read fills a new holder from one record, field by field. Read
 * leaves spriteIndices empty; BuildIndex fills it from nameArray and has to follow before those
 * names can be found. Both GetSprite forms search that dictionary, and their misses end in
 * IndexOf, which logs them.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo;
using Kelmo.Engine;

namespace UILib;

/// <summary>Many small pictures in one texture, found by name. All arrays are parallel.</summary>
public sealed class UIAtlasHolder : EngineObject
{
    public Texture2D? uiAtlas;
    public Sprite?[] spriteArray = [];
    public string[] nameArray = [];

    /// <summary>In pixels of the texture.</summary>
    public Rect[] rectArray = [];

    public Vector2[] pivotArray = [];
    public Vector4[] borderArray = [];
    public Dictionary<string, int> spriteIndices = [];
    public bool effectiveRateCalculated;
    public double m_effectiveRate;

    /// <summary>
    /// Names already logged as missing. Each holder has its own set, so another atlas reports the
    /// same name again.
    /// </summary>
    readonly HashSet<string> reported = [];

    /// <summary>The part of the texture that sprites use.</summary>
    public double EffectiveRate => effectiveRateCalculated ? m_effectiveRate : m_effectiveRate = ComputeEffectiveRate();

    /// <summary>Of two sprites with one name, the later one is found.</summary>
    public void BuildIndex()
    {
        // Assigning through the indexer overwrites, where Add would throw on a repeated name: a,
        // b, a gives a = 2 and b = 1.
        for (var i = 0; i < nameArray.Length; i++)
            spriteIndices[nameArray[i]] = i;
    }

    /// <summary>-1 when there is none; the log says so once for each name.</summary>
    public int IndexOf(string? name)
    {
        if (name == null)
            return -1;
        if (spriteIndices.TryGetValue(name, out var index))
            return index;
        if (reported.Add(name))
            ClientLog.Error("The atlas {0} has no sprite {1}", uiAtlas.OrNull()?.Name ?? Name, name);
        return -1;
    }

    /// <summary>
    /// As uint, -1 becomes 4294967295, so one comparison turns away both a miss and an index past
    /// the end of spriteArray.
    /// </summary>
    public Sprite? GetSprite(string? name) =>
        IndexOf(name) is var index && (uint)index < (uint)spriteArray.Length ? spriteArray[index] : null;

    /// <summary>Finds it without making a text of the name.</summary>
    internal Sprite? GetSprite(ReadOnlySpan<char> name) =>
        spriteIndices.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(name, out var index)
            ? spriteArray[index]
            : GetSprite(name.ToString());

    public double ComputeEffectiveRate()
    {
        if (uiAtlas == null)
            return 0;
        // Empty slots count as 0. Two sprites of 64 by 64 in a texture of 128 by 128 give 8192 /
        // 16384 = 0.5.
        var used = spriteArray.Sum(static sprite =>
            sprite == null ? 0 : (double)sprite.Rect.Width * sprite.Rect.Height);
        return used / ((double)uiAtlas.Width * uiAtlas.Height);
    }

    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "bundles may be read before anything else uses the class")]
    internal static void Register() => DataAssets.Register("UILib.UIAtlasHolder", Read);

    static UIAtlasHolder Read(ref ValueReader value)
    {
        var atlas = new UIAtlasHolder();
        for (var left = value.Record(); left > 0; left--)
        {
            // Fields may come in any order, and an absent one keeps its empty default. The keys
            // come from nameof, so renaming a field also changes the name that is accepted in the
            // data.
            switch (value.Field())
            {
                case nameof(uiAtlas):
                    atlas.uiAtlas = value.Reference<Texture2D>();
                    break;
                case nameof(spriteArray):
                    atlas.spriteArray = new Sprite[value.List()];
                    // The ref variable writes straight into the new array's slots, in the order
                    // read.
                    foreach (ref var sprite in atlas.spriteArray.AsSpan())
                        sprite = value.Reference<Sprite>();
                    break;
                case nameof(nameArray):
                    atlas.nameArray = new string[value.List()];
                    // A null name becomes empty text because BuildIndex uses names as dictionary
                    // keys, which must not be null.
                    foreach (ref var name in atlas.nameArray.AsSpan())
                        name = value.Text() ?? "";
                    break;
                case nameof(rectArray):
                    atlas.rectArray = new Rect[value.List()];
                    foreach (ref var rect in atlas.rectArray.AsSpan())
                        rect = value.Rect();
                    break;
                case nameof(pivotArray):
                    atlas.pivotArray = new Vector2[value.List()];
                    foreach (ref var pivot in atlas.pivotArray.AsSpan())
                        pivot = value.Vector2();
                    break;
                case nameof(borderArray):
                    atlas.borderArray = new Vector4[value.List()];
                    foreach (ref var border in atlas.borderArray.AsSpan())
                        border = value.Vector4();
                    break;
                default:
                    // An unknown field's value still has to be passed over, or the next Field call
                    // would start at it.
                    value.Skip();
                    break;
            }
        }

        return atlas;
    }
}
