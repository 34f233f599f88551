using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Loads all effects of the game, one after another, and notes those that cannot be loaded or would draw wrongly, and those
/// with inactive parts.
/// </summary>
sealed class EffectAssetChecker
{
    const string BrokenShader = "Broken";
    const string BrokenFile = "broken_effects.txt", InactiveFile = "inactive_effects.txt";

    readonly SortedDictionary<string, string> broken = new(StringComparer.Ordinal);
    readonly SortedSet<string> inactive = new(StringComparer.Ordinal);

    /// <summary>Effects, each with what is wrong first.</summary>
    public IReadOnlyDictionary<string, string> Broken => broken;

    public int CheckedCount { get; private set; }

    /// <summary>A routine.</summary>
    public IEnumerator Run()
    {
        var manager = EffectManager.Current;
        foreach (var name in manager.EffectNames)
        {
            ClientLog.Info("The effect {0} is checked.", name);
            yield return manager.Inspect(name, node =>
            {
                if (node == null)
                    broken.TryAdd(name, "it cannot be loaded");
                else
                    Check(node, name);
            });
            CheckedCount++;
        }
    }

    /// <summary>Each list is a file in the folder, one name a line.</summary>
    public void WriteLists(string folder)
    {
        Directory.CreateDirectory(folder);
        File.WriteAllLines(Path.Combine(folder, BrokenFile), broken.Keys);
        File.WriteAllLines(Path.Combine(folder, InactiveFile), inactive);
    }

    /// <summary>The object itself is switched on when it is shown: only its parts count.</summary>
    void Check(SceneObject node, string effect)
    {
        foreach (var renderer in node.Components(typeof(Renderer)).Cast<Renderer>())
            if (Fault(renderer) is { } fault)
                broken.TryAdd(effect, $"{node.Name} has {fault}");
        for (var i = 0; i < node.Transform.ChildCount; i++)
        {
            var child = node.Transform.GetChild(i).SceneObject;
            if (!child.OwnActive)
                inactive.Add(effect);
            Check(child, effect);
        }
    }

    static string? Fault(Renderer renderer)
    {
        if (renderer is ParticleRenderer { Enabled: false })
            return null;
        if (renderer.SharedMaterial is not { } material || material == null)
            return "no material";
        if (material.Shader is not { } shader || shader == null)
            return $"the material {material.Name} without a shader";
        return !shader.IsSupported || shader.Name.Contains(BrokenShader, StringComparison.Ordinal)
            ? $"the material {material.Name}, whose shader cannot be drawn"
            : null;
    }
}
