using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The skins of a model that ghosts show, and all bones that move them: in the same order for all copies of the model.
/// </summary>
sealed class BodyShape
{
    readonly int[][] bonesOfSkins;
    readonly int[] roots;

    public BodyShape(ModelObject model)
    {
        Skins = [.. model.OwnRenderers.OfType<SkinnedMeshRenderer>()
            .Where(skin => !model.IsGlow(skin) && !IsLeftOut(skin.Transform, model.Root!))];
        var numbers = new Dictionary<Transform, int>();
        bonesOfSkins = Array.ConvertAll(Skins, skin => Array.ConvertAll(skin.Bones, bone => NumberOf(bone, skin)));
        roots = Array.ConvertAll(Skins, skin => NumberOf(skin.RootBone, skin));
        Bones = [.. numbers.Keys];

        // What has no bone moves with the object of the skin.
        int NumberOf(Transform? bone, SkinnedMeshRenderer skin)
        {
            var key = bone.OrNull() ?? skin.Transform;
            if (!numbers.TryGetValue(key, out var number))
                numbers.Add(key, number = numbers.Count);
            return number;
        }
    }

    public SkinnedMeshRenderer[] Skins { get; }

    public Transform[] Bones { get; }

    /// <param name="copies">Of all bones.</param>
    public Transform[] BonesOf(int skin, Transform[] copies) => Array.ConvertAll(bonesOfSkins[skin], bone => copies[bone]);

    public int RootOf(int skin) => roots[skin];

    /// <summary>Scripts name the parts that ghosts do not have, with all below them.</summary>
    static bool IsLeftOut(Transform? part, Transform root) => part != null && part != root
        && (GameDefines.Current.AttachNodeNames?.Contains(part.Name) == true || IsLeftOut(part.Parent, root));
}
