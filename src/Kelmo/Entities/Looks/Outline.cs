/*
 * Draws the line with shells: extra renderers below the body's own, which share one material and
 * use rounded copies of the meshes. The first Show for a model makes them; later ones only change
 * colours and pulse. While the line is shown, OnLate brings colour, ground height and visibility
 * up to date. Hide keeps the shells for another Show, but OnModelLeaves destroys them with the
 * material, so the next model needs a new Show.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// A line around an entity: the back of its body, a little larger and in one colour. It goes with the model.
/// </summary>
sealed class Outline : EntityPart
{
    const string ShaderName = "Character/Outline";

    static readonly int bodyId = Shader.PropertyId("_Body");
    static readonly int feetId = Shader.PropertyId("_Feet");

    readonly List<(Renderer Shell, Renderer Body)> shells = [];
    Material? material;
    Colour first;
    Colour second;
    float frequency;
    bool isShown;

    /// <param name="changes">From the first colour to the second and back, in a second.</param>
    public void Show(Colour from, Colour to, float changes = 0)
    {
        (first, second, frequency, isShown) = (from, to, changes, true);
        if (material == null)
            Make();
        OnLate();
    }

    public void Hide()
    {
        isShown = false;
        foreach (var (shell, _) in shells)
            shell.Enabled = false;
    }

    public override void OnLate()
    {
        if (!isShown || material == null)
            return;
        // The share of the second colour swings between 0 and 1: with a frequency of 1 it is 0 at
        // time 0, 1 after half a second and 0 again after one. A frequency of 0 keeps it at 0, the
        // first colour.
        var colour = Colour.Lerp(first, second, 0.5f - 0.5f * MathF.Cos(GameClock.RealTime * frequency * MathF.Tau));
        Thin(material, colour, Entity.Find<EntityLooks>()?.Alpha ?? 1);

        // Riders do not stand on the ground.
        material.SetFloat(feetId, (Entity.Mount ?? Entity).Model.Position.Y);

        // There is no line around what has holes.
        var isWhole = RendererLook.LeftOf(Model.MainRenderer) == 1;
        foreach (var (shell, body) in shells)
            shell.Enabled = isWhole && body != null && body.Enabled && !body.IsLeftOut;
    }

    public override void OnModelLeaves()
    {
        foreach (var (shell, _) in shells)
            if (shell != null)
                EngineObject.DestroyNow(shell.SceneObject);
        shells.Clear();
        EngineObject.DestroyNow(material, assets: true);
        (material, isShown) = (null, false);
    }

    /// <summary>The line must not be seen through the body: it comes after one that blends, which hides what lies behind.</summary>
    void Thin(Material line, Colour colour, float alpha)
    {
        // The highest queue among the bodies decides for all shells. If the line's shader has 2000
        // and a body 3000, the line gets 3001 and its colour is thinned; if no body reaches 2000,
        // it keeps 2000 and the alpha goes into the body property.
        var queue = 0;
        foreach (var (_, body) in shells)
            queue = Math.Max(queue, body.OrNull()?.SharedMaterial.OrNull()?.RenderQueue ?? 0);
        var blends = queue >= line.Shader!.RenderQueue;
        line.RenderQueue = blends ? queue + 1 : line.Shader.RenderQueue;
        line.SetFloat(bodyId, blends ? 1 : alpha);
        line.SetColour(ShaderRegistry.ColorId, blends ? colour with { A = colour.A * alpha } : colour);
    }

    void Make()
    {
        material = new Material(ShaderRegistry.Current.FindShader(ShaderName)!);
        foreach (var renderer in Model.OwnRenderers)
            if (!Model.IsGlow(renderer) && Enclose(renderer) is { } shell)
                shells.Add((shell, renderer));
    }

    Renderer? Enclose(Renderer body)
    {
        var skin = body as SkinnedMeshRenderer;
        var mesh = skin == null ? body.FindComponent<MeshFilter>().OrNull()?.SharedMesh : skin.SharedMesh;
        if (mesh == null)
            return null;
        var holder = new SceneObject("Outline") { Layer = body.SceneObject.Layer };
        holder.Transform.SetParent(body.Transform, keepWorld: false);
        Renderer shell;
        if (skin == null)
        {
            holder.AddComponent<MeshFilter>().SharedMesh = RoundedMeshes.Of(mesh);
            shell = holder.AddComponent<MeshRenderer>();
        }
        else
        {
            // With the body's own bones the shell follows its pose without further work.
            var moved = holder.AddComponent<SkinnedMeshRenderer>();
            (moved.SharedMesh, moved.Bones, moved.RootBone) = (RoundedMeshes.Of(mesh), skin.Bones, skin.RootBone);
            moved.LocalBounds = skin.LocalBounds;
            shell = moved;
        }

        // Each part of the mesh gets the same material object, so what Thin sets reaches every
        // shell.
        shell.SharedMaterials = Enumerable.Repeat(material!, mesh.PartCount).ToArray();
        (shell.ShadowCasting, shell.ReceiveShadows) = (0, false);
        return shell;
    }
}
