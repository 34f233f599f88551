namespace Kelmo;

/// <summary>
/// Keeps the bundles of textures open, since many effects share them: the next effect finds the same texture there.
/// </summary>
sealed class EffectTextures
{
    readonly Dictionary<string, (WWWLoader Loader, bool IsKept)> held = new(StringComparer.Ordinal);

    /// <summary>Names in the list of textures, and the properties of materials that they mean.</summary>
    public static (string Slot, int Property)[] Slots { get; } =
    [
        ("main", ShaderRegistry.BlitSourceId), ("second", ShaderRegistry.EffectTexId), ("third", ShaderRegistry.EffectTex2Id),
    ];

    /// <param name="isKept">Also across scenes.</param>
    public void Hold(string name, WWWLoader loader, bool isKept)
    {
        var known = held.GetValueOrDefault(name);
        if (known.Loader != loader)
        {
            loader.RefCount++;
            if (known.Loader != null)
                known.Loader.RefCount--;
        }

        held[name] = (loader, known.IsKept || isKept);
    }

    /// <summary>For a change of scene. Textures that are still shown live on.</summary>
    public void ReleaseUnused()
    {
        foreach (var (name, (loader, isKept)) in held)
        {
            if (isKept)
                continue;
            loader.RefCount--;
            held.Remove(name);
        }
    }
}
