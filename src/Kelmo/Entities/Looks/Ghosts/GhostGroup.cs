using Kelmo.Engine;

namespace Kelmo;

/// <summary>Ghosts of one model in materials of their own. Those that are put away serve again.</summary>
sealed class GhostGroup
{
    /// <summary>However many scripts wish for.</summary>
    public const int Most = 50;

    readonly Material[][] materials;
    readonly List<Ghost> shown = [];
    readonly Stack<Ghost> waiting = [];

    /// <param name="dress">Changes a copy of each of the model's materials.</param>
    public GhostGroup(ModelObject model, Action<Material> dress)
    {
        Shape = new BodyShape(model);
        materials = Array.ConvertAll(Shape.Skins, skin => Array.ConvertAll(skin.SharedMaterials, material =>
        {
            if (material == null)
                return null!;
            var copy = new Material(material);
            dress(copy);
            return copy;
        }));
    }

    public BodyShape Shape { get; }

    /// <summary>The oldest first.</summary>
    public List<Ghost> Shown => shown;

    /// <summary>Like the model itself.</summary>
    public Ghost Add() => Add(Shape);

    /// <param name="posed">Another copy of the model.</param>
    public Ghost Add(BodyShape posed)
    {
        var ghost = waiting.Count > 0 ? waiting.Pop() : new Ghost(Shape, materials);
        ghost.Stand(posed);
        ghost.Show(true);
        shown.Add(ghost);
        return ghost;
    }

    public void PutOldestAway()
    {
        shown[0].Show(false);
        waiting.Push(shown[0]);
        shown.RemoveAt(0);
    }

    public void PutAllAway()
    {
        while (shown.Count > 0)
            PutOldestAway();
    }

    public void SetAlpha(float alpha)
    {
        foreach (var ofSkin in materials)
            foreach (var material in ofSkin)
                if (material != null)
                    material.Colour = material.Colour with { A = alpha };
    }

    public void End()
    {
        PutAllAway();
        foreach (var ghost in waiting)
            ghost.End();
        foreach (var ofSkin in materials)
            foreach (var material in ofSkin)
                EngineObject.DestroyNow(material, assets: true);
    }
}
