using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>What is known of one effect.</summary>
sealed class EffectTemplate(string name)
{
    public string Name => name;

    /// <summary>What all instances are copies of. Null until it is there, and when nobody has used it for long.</summary>
    public SceneObject? Original { get => field.OrNull(); set; }

    /// <summary>False when there are newer files in the place of those that it was loaded from.</summary>
    public bool IsCurrent => Original == null || Original.IfCurrent() != null;

    /// <summary>The wish of whoever asked first, or of the last preload.</summary>
    public EffectLoadScope? Scope { get; set; }

    public bool IsPersistent => Scope == EffectLoadScope.DontDestroyOnLoad;

    /// <summary>In seconds since the start, as of the last check.</summary>
    public float LastUse { get; set; }

    public bool IsUsed { get; set; } = true;

    public bool IsLoading { get; set; }

    /// <summary>Shown as soon as the template is there, in the order of their spawns.</summary>
    public List<EffectObject> Waiting { get; } = [];

    public bool IsPreloading { get; set; }

    public LuaFunctionRef? Preloaded { get; set; }

    /// <summary>An instance that looks so is made ahead; null for none.</summary>
    public EffectHideLevel? PreloadLevel { get; set; }
}
