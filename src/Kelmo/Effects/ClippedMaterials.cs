using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Materials that are cut to a rectangle for everybody who shows them. They are as before when the last one who has asked
/// for that is gone.
/// </summary>
sealed class ClippedMaterials
{
    const string ClippedSuffix = " Clipped";

    readonly Dictionary<Material, (Shader? Shader, int Queue, int Users)> known = [];

    public static ClippedMaterials Current => ClientParts.Of<ClippedMaterials>();

    /// <summary>In the place of its shader the material gets the variant that can cut, when there is one.</summary>
    public static void Clip(Material material)
    {
        if (material.Shader.OrNull() is not { } shader || shader.Name.Contains(ClippedSuffix, StringComparison.Ordinal)
            || ShaderRegistry.Current.FindShader(shader.Name + ClippedSuffix) is not { } clipped)
            return;
        var queue = material.RenderQueue;
        (material.Shader, material.RenderQueue) = (clipped, queue);
    }

    public void Take(Material material)
    {
        var (shader, queue, users) = known.GetValueOrDefault(material, (material.Shader, material.RenderQueue, 0));
        known[material] = (shader, queue, users + 1);
        Clip(material);
    }

    public void GiveBack(Material material)
    {
        var (shader, queue, users) = known[material];
        known[material] = (shader, queue, users - 1);
        if (users > 1)
            return;
        known.Remove(material);
        if (material != null)
            (material.Shader, material.RenderQueue) = (shader, queue == shader.OrNull()?.RenderQueue ? -1 : queue);
    }
}
