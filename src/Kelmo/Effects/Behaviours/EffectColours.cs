using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What colours one part of an effect, with everything below it or alone. Materials stay as they are, so that all copies
/// of an effect share them: their colours are changed for each renderer.
/// </summary>
sealed class EffectColours
{
    static readonly PropertyBlock scratch = new();

    readonly List<Renderer> renderers = [];
    readonly List<ShownMesh> meshes = [];
    bool isFound;
    bool isTaken;

    public List<Renderer> Renderers => renderers;

    public List<ShownMesh> Meshes => meshes;

    public static Colour Read(Renderer renderer)
    {
        renderer.GetPropertyBlock(scratch);
        return scratch.HasProperty(ShaderRegistry.ColorId)
            ? scratch.GetColour(ShaderRegistry.ColorId)
            : ReadOwn(renderer);
    }

    /// <summary>As the material has it.</summary>
    public static Colour ReadOwn(Renderer renderer) =>
        renderer.OrNull()?.SharedMaterial.OrNull()?.GetColour(ShaderRegistry.ColorId) ?? Colour.White;

    public static void Write(Renderer renderer, Colour colour)
    {
        renderer.GetPropertyBlock(scratch);
        scratch.SetColour(ShaderRegistry.ColorId, colour);
        renderer.SetPropertyBlock(scratch);
    }

    /// <param name="below">Also what lies below it now.</param>
    /// <param name="ofMeshes">Changes the colours of vertices; else those of materials that have one.</param>
    public void Take(SceneObject part, bool below, bool ofMeshes)
    {
        GiveBack();
        if (!isFound)
            Find(part, below, ofMeshes);
        (isFound, isTaken) = (true, true);
        foreach (var mesh in meshes)
            mesh.TakeColours();
    }

    /// <summary>As they were, whoever else has changed them.</summary>
    public void GiveBack()
    {
        if (!isTaken)
            return;
        isTaken = false;
        foreach (var renderer in renderers)
            if (renderer != null)
                Write(renderer, ReadOwn(renderer));
        foreach (var mesh in meshes)
            mesh.GiveColoursBack();
    }

    /// <param name="onlyLower">Whatever is fainter already stays so.</param>
    public void SetAlpha(float alpha, bool onlyLower)
    {
        foreach (var renderer in renderers)
        {
            if (renderer == null || renderer.SharedMaterial == null)
                continue;
            var colour = Read(renderer);
            colour.A = onlyLower ? Math.Min(colour.A, alpha) : alpha;
            Write(renderer, colour);
        }

        foreach (var mesh in meshes)
            mesh.SetAlpha(alpha, onlyLower);
    }

    void Find(SceneObject part, bool below, bool ofMeshes)
    {
        if (ofMeshes && (part.FindComponent<MeshFilter>() != null || part.FindComponent(typeof(IShowsSprite)) != null))
            meshes.Add(ShownMesh.Of(part));
        if (!ofMeshes && part.FindComponent<Renderer>() is { } renderer
            && renderer.SharedMaterial.OrNull()?.HasProperty(ShaderRegistry.ColorId) == true)
            renderers.Add(renderer);
        for (var i = 0; below && i < part.Transform.ChildCount; i++)
            Find(part.Transform.GetChild(i).SceneObject, below, ofMeshes);
    }
}
