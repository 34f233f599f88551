using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

public partial class ModelObject
{
    /// <summary>Parts of a body that can be hidden alone end so.</summary>
    internal static readonly string[] Tags = ["_armour", "_cape"];

    /// <summary>What is found below the object now may belong to others.</summary>
    bool carriesOthers;

    /// <summary>The main mesh: on the object itself, or the first active one below it.</summary>
    public SkinnedMeshRenderer? SkinnedRenderer => skinnedRenderer.OrNull()
        ?? (skinnedRenderer = carriesOthers ? null : node.OrNull()?.FindComponentBelow<SkinnedMeshRenderer>(SearchesInactive));

    /// <summary>Only the one on the object itself, or all below it.</summary>
    public MeshRenderer[] MeshRenderers => meshRenderers ??= node == null ? []
        : node.FindComponent<MeshRenderer>() is { } own ? [own]
        : node.ComponentsBelow<MeshRenderer>(inactive: true);

    public SkinnedMeshRenderer[] TaggedSkinnedRenderers => taggedRenderers ??= node == null ? []
        : Array.FindAll(node.ComponentsBelow<SkinnedMeshRenderer>(inactive: true), static renderer =>
            Array.Exists(Tags, tag => renderer.Name.EndsWith(tag, StringComparison.Ordinal)));

    /// <summary>All meshes that the object had when this was first asked for, such as arms, head and helmet.</summary>
    public IEnumerable<Renderer> OwnRenderers => FirstRenderers.Where(static part => part != null);

    /// <summary>The same with those that are gone by now, so that each has its place in all copies of the model.</summary>
    internal Renderer[] FirstRenderers => firstRenderers ??= node == null ? []
        : Array.FindAll(node.ComponentsBelow<Renderer>(inactive: true), static part => part is MeshRenderer or SkinnedMeshRenderer);

    /// <summary>One of <see cref="OwnRenderers"/> beside the main mesh, its armour and its cape.</summary>
    public bool IsDetail(Renderer part) => part != MainRenderer && Array.IndexOf(TaggedSkinnedRenderers, part) < 0;

    /// <summary>A detail that only shines, such as a flame or a halo.</summary>
    public bool IsGlow(Renderer part) => IsDetail(part) && part.SharedMaterial.OrNull()?.Shader is { HidesWhatIsBehind: false };

    /// <summary>The main mesh, or all that there are.</summary>
    public Renderer[] DrawnRenderers => SkinnedRenderer is { } skinned ? [skinned] : MeshRenderers;

    /// <summary>The skinned renderer, or the only one that the model has.</summary>
    public Renderer? MainRenderer => SkinnedRenderer is { } skinned ? skinned : MeshRenderers is [var only] ? only : null;

    public BoxCollider? BoxCollider =>
        boxCollider.OrNull() ?? (boxCollider = node.OrNull()?.FindComponent<BoxCollider>());

    public Animator? Animator =>
        animator.OrNull()
        ?? (animator = carriesOthers ? null : node.OrNull()?.FindComponentBelow<Animator>(SearchesInactive));

    /// <summary>Everything that was active when it was first asked for; the object itself first.</summary>
    public Transform[] Bones => bones ??= node.OrNull()?.ComponentsBelow<Transform>(SearchesInactive) ?? [];

    /// <summary>An inactive model has no active parts, but the same ones as ever.</summary>
    bool SearchesInactive => Node is { Active: false };

    /// <param name="deep">Looks at everything as it is now, inactive objects too.</param>
    public Transform? FindBone(string? name, bool deep = false)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        if (deep)
            return SceneObjectUtil.FindDescendant(node, name).OrNull()?.Transform;
        foreach (var bone in Bones)
            if (bone != null && bone.Name == name)
                return bone;
        return null;
    }

    /// <summary>To be called before another model hangs on this one: its parts are found for the last time.</summary>
    internal void CarryOthers()
    {
        _ = (SkinnedRenderer, MeshRenderers, TaggedSkinnedRenderers, Animator);
        carriesOthers = true;
    }

    /// <summary>Puts the box that clicks hit around everything that is drawn.</summary>
    /// <param name="isStandIn">When flat, it gets the box of a figure.</param>
    internal void FitCollider(bool isStandIn)
    {
        if (Node is not { } target)
            return;
        var collider = boxCollider = BoxCollider.OrNull() ?? target.AddComponent<BoxCollider>();
        (collider.Enabled, collider.IsTrigger) = (true, false);
        var drawn = DrawnRenderers;
        if (drawn.Length == 0 && !isStandIn)
            return;
        var bounds = drawn is [var first, ..] ? first.Bounds : default;
        foreach (var renderer in drawn)
            bounds.Encapsulate(renderer.Bounds);
        bounds = bounds.Transformed(target.Transform.WorldToLocalMatrix);
        if (isStandIn && SkinnedRenderer == null)
        {
            var half = bounds.Extents;
            bounds = half.Y > 0.5f
                ? new Bounds(bounds.Centre with { Y = half.Y }, 3 * half)
                : new Bounds(Vector3.UnitY, new Vector3(2));
        }

        (collider.Centre, collider.Size) = (bounds.Centre, bounds.Size);
    }
}
