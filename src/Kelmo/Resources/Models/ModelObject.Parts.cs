using Kelmo.Engine;

namespace Kelmo;

public partial class ModelObject
{
    /// <summary>Parts of a body that can be hidden alone end so.</summary>
    static readonly string[] Tags = ["_armour", "_cape"];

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

    public BoxCollider? BoxCollider =>
        boxCollider.OrNull() ?? (boxCollider = node.OrNull()?.FindComponent<BoxCollider>());

    public Animator? Animator =>
        animator.OrNull() ?? (animator = node.OrNull()?.FindComponentBelow<Animator>(SearchesInactive));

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
        _ = (SkinnedRenderer, MeshRenderers, TaggedSkinnedRenderers);
        carriesOthers = true;
    }

    /// <summary>Stores it, so that the next look-up is free.</summary>
    internal BoxCollider? AddBoxCollider() => boxCollider = node.OrNull()?.AddComponent<BoxCollider>();
}
