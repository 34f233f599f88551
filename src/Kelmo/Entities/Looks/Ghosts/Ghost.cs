using Kelmo.Engine;

namespace Kelmo;

/// <summary>A lifeless copy of a body, as that stood at some moment. It has bones of its own, which nothing moves.</summary>
sealed class Ghost
{
    readonly SceneObject holder = new("Ghost");
    readonly PropertyBlock block = new();
    readonly BodyShape owner;
    readonly Transform[] bones;
    readonly SkinnedMeshRenderer[] skins;

    public Ghost(BodyShape shape, Material[][] materials)
    {
        owner = shape;
        ObjectParkingRoots.Current.ParkGhost(holder);
        bones = Array.ConvertAll(shape.Bones, _ => AddPart("bone"));
        skins = new SkinnedMeshRenderer[shape.Skins.Length];
        for (var i = 0; i < skins.Length; i++)
        {
            var skin = skins[i] = AddPart("skin").SceneObject.AddComponent<SkinnedMeshRenderer>();
            var model = shape.Skins[i];
            (skin.SharedMesh, skin.LocalBounds, skin.SharedMaterials) = (model.SharedMesh, model.LocalBounds, materials[i]);
            (skin.Bones, skin.RootBone) = (shape.BonesOf(i, bones), bones[shape.RootOf(i)]);
            (skin.ShadowCasting, skin.ReceiveShadows) = (0, false);
            skin.SceneObject.Layer = model.SceneObject.Layer;
        }
    }

    /// <summary>In seconds, for whoever shows it.</summary>
    public float Age { get; set; }

    /// <summary>Takes the pose that the body has now, and what is hidden of it. What its owner lacks now is not shown.</summary>
    public void Stand(BodyShape body)
    {
        Age = 0;
        for (var i = 0; i < bones.Length; i++)
        {
            var (bone, model) = (bones[i], body.Bones[i]);
            (bone.LocalPosition, bone.LocalRotation, bone.LocalScale) = (model.Position, model.Rotation, model.LossyScale);
        }

        for (var i = 0; i < skins.Length; i++)
            skins[i].Enabled = body.Skins[i].Enabled && owner.Skins[i].OrNull() is { SceneObject.Active: true };
    }

    /// <summary>In place of the colour of its materials.</summary>
    public void SetColour(Colour colour)
    {
        block.SetColour(ShaderRegistry.ColorId, colour);
        foreach (var skin in skins)
            skin.SetPropertyBlock(block);
    }

    public void Show(bool show) => holder.SetActive(show);

    public void End() => EngineObject.DestroyNow(holder);

    Transform AddPart(string name)
    {
        var part = new SceneObject(name);
        part.Transform.SetParent(holder.Transform);
        return part.Transform;
    }
}
