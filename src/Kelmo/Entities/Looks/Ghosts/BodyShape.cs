using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The skins of a model that ghosts show, and all bones that move them: in the same order for all copies of the model.
/// </summary>
sealed class BodyShape
{
    /// <summary>Of the skins, among all parts that the model came with.</summary>
    readonly int[] places;

    readonly int[][] bonesOfSkins;
    readonly int[] roots;

    public BodyShape(ModelObject model)
        : this(model, [.. Enumerable.Range(0, model.FirstRenderers.Length).Where(i => IsShown(model.FirstRenderers[i], model))])
    {
    }

    BodyShape(ModelObject model, int[] places)
    {
        this.places = places;
        Skins = Array.ConvertAll(places, place => (SkinnedMeshRenderer)model.FirstRenderers[place]);
        var numbers = new Dictionary<Transform, int>();
        var bones = new List<Transform>();
        bonesOfSkins = Array.ConvertAll(Skins, skin => Array.ConvertAll(skin.Bones, bone => NumberOf(bone, skin)));
        roots = Array.ConvertAll(Skins, skin => NumberOf(skin.RootBone, skin));
        Bones = [.. bones];

        // What has no bone moves with the object of the skin. One that is gone keeps its number, for other copies have it.
        int NumberOf(Transform? bone, SkinnedMeshRenderer skin)
        {
            var key = ReferenceEquals(bone, null) ? skin.Transform : bone;
            if (numbers.TryGetValue(key, out var number))
                return number;
            bones.Add(bone.OrNull() ?? skin.Transform);
            return numbers[key] = numbers.Count;
        }
    }

    public SkinnedMeshRenderer[] Skins { get; }

    public Transform[] Bones { get; }

    /// <summary>The same skins of another copy of the model, even if that has more.</summary>
    public BodyShape Of(ModelObject copy) => new(copy, places);

    /// <param name="copies">Of all bones.</param>
    public Transform[] BonesOf(int skin, Transform[] copies) => Array.ConvertAll(bonesOfSkins[skin], bone => copies[bone]);

    public int RootOf(int skin) => roots[skin];

    static bool IsShown(Renderer part, ModelObject model) =>
        part.OrNull() is SkinnedMeshRenderer && !model.IsGlow(part) && !HasNoGhost(part.Transform, model.Root!);

    /// <summary>Scripts name the parts that ghosts do not have, with all below them.</summary>
    static bool HasNoGhost(Transform? part, Transform root) => part != null && part != root
        && (GameDefines.Current.AttachNodeNames?.Contains(part.Name) == true || HasNoGhost(part.Parent, root));
}
