using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>What is known of one effect, and the loaded object that all its instances are copies of.</summary>
sealed class EffectTemplate(string name)
{
    SceneObject? original;

    public string Name => name;

    /// <summary>Null until it is loaded. Never active, nor are its copies at first.</summary>
    public SceneObject? Original
    {
        get => original.OrNull();
        set => (original, IsUsed) = (value, true);
    }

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

    public SceneObject? Instantiate()
    {
        if (Original is not { } source)
            return null;
        IsUsed = true;
        var copy = (SceneObject)EngineObject.Copy(source);
        copy.Name = name;
        return copy;
    }
}
