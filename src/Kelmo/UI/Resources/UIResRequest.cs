using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>One asset that somebody of the UI waits for.</summary>
public sealed class UIResRequest
{
    /// <summary>Who asked; none for preloads, whose assets stay.</summary>
    public UIPanel? panel;

    public UIResKind kind;

    /// <summary>Under which the asset is kept, and released.</summary>
    public string key = "";

    /// <summary>Below the folder of the UI's bundles.</summary>
    public string bundlePath = "";

    /// <summary>The atlas, the folder of the texture, or the asset itself.</summary>
    public string firstName = "";

    /// <summary>The sprite, the texture, or the asset itself.</summary>
    public string secondName = "";

    /// <summary>Called by the panel, with what has been filled.</summary>
    public LuaFunctionRef? callback;

    /// <summary>None until it has come.</summary>
    public EngineObject? asset;

    public UILib.Image? image;
    public UILib.RawImage? rawImage;
    public UILib.Text? text;

    /// <summary>The part of the view whose pictures are loaded together with this one.</summary>
    public SceneObject? group;

    /// <summary>Called after the panel.</summary>
    public Action<UIResRequest>? completion;

    /// <summary>Called in its place when there is nothing to load.</summary>
    internal Action? Failure { get; set; }

    /// <summary>Counts the requests of a panel from 1.</summary>
    public int serial;

    /// <summary>Among those of its target.</summary>
    internal int Wish { get; set; }

    /// <summary>What the asset is shown on; none when it is gone, or when there never was anything.</summary>
    internal Graphic? Target => kind switch
    {
        UIResKind.UIAtlas => image.OrNull(),
        UIResKind.Texture => rawImage.OrNull(),
        UIResKind.StaticFont => text.OrNull(),
        _ => null,
    };

    internal bool IsForPicture => kind >= UIResKind.UIAtlas;
}
