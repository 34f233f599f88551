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

    readonly SortedSet<string> broken = new(StringComparer.Ordinal);
    readonly SortedSet<string> inactive = new(StringComparer.Ordinal);

    public IReadOnlyCollection<string> Broken => broken;

    public int CheckedCount { get; private set; }

    /// <summary>A routine. At its end each list is a file in the folder, one name a line.</summary>
    public IEnumerator Run(string folder)
    {
        var manager = EffectManager.Current;
        foreach (var name in manager.EffectNames)
        {
            ClientLog.Info("The effect {0} is checked.", name);
            yield return manager.Inspect(name, node =>
            {
                if (node == null)
                    broken.Add(name);
                else
                    Check(node, name);
            });
            CheckedCount++;
        }

        Directory.CreateDirectory(folder);
        File.WriteAllLines(Path.Combine(folder, BrokenFile), broken);
        File.WriteAllLines(Path.Combine(folder, InactiveFile), inactive);
    }

    /// <summary>The object itself is switched on when it is shown: only its parts count.</summary>
    void Check(SceneObject node, string effect)
    {
        if (node.Components(typeof(Renderer)).Cast<Renderer>().Any(static renderer => !DrawsWell(renderer)))
            broken.Add(effect);
        for (var i = 0; i < node.Transform.ChildCount; i++)
        {
            var child = node.Transform.GetChild(i).SceneObject;
            if (!child.OwnActive)
                inactive.Add(effect);
            Check(child, effect);
        }
    }

    static bool DrawsWell(Renderer renderer)
    {
        if (renderer is ParticleRenderer { Enabled: false })
            return true;
        return renderer.SharedMaterial is { } material && material != null
            && material.Shader is { IsSupported: true } shader && !shader.Name.Contains(BrokenShader, StringComparison.Ordinal)
            && (!material.HasProperty(ShaderRegistry.BlitSourceId) || material.MainTexture != null);
    }
}
