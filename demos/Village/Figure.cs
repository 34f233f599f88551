/*
 * Builds the villagers' meshes and assembles a figure from mesh, bones and colour. Bone and Joints
 * belong together: the enum's value is the index into the joints, the bind poses and the bone
 * transforms. BuildMesh ties each shape to one bone, and Add creates the transforms at the same
 * joints, so an unmoved skeleton shows the mesh as it was modelled. Meshes can be shared by
 * several figures, since Add gives each its own bones and dye.
 */
using System.Numerics;
using Kelmo.Engine;
using Matrix4x4 = Kelmo.Engine.Matrix4x4;

namespace Kelmo.Demos;

/// <summary>A villager in a robe: one skinned mesh, seven bones that turn about their joints.</summary>
public static class Figure
{
    /// <summary>
    /// The order is fixed by Joints, and a parent must come before its children because Add creates
    /// the bones in this order.
    /// </summary>
    public enum Bone
    {
        Body,
        Chest,
        Head,
        LeftArm,
        RightArm,
        LeftFoot,
        RightFoot,
    }

    static readonly Colour Cloth = Colour.White, Skin = new(0.93f, 0.74f, 0.6f, 0), Hair = new(0.13f, 0.1f, 0.1f, 0);
    static readonly Colour Straw = new(0.86f, 0.71f, 0.42f, 0), Shoe = new(0.2f, 0.17f, 0.16f, 0), Sash = new(0.55f, 0.5f, 0.5f);

    /// <summary>
    /// Where each bone turns, in the space of the mesh, listed in the order of Bone. The feet turn
    /// about points at height 0.55, so a shoe swings like a lower leg.
    /// </summary>
    static readonly Vector3[] Joints =
    [
        new(0, 0.9f, 0), new(0, 1, 0), new(0, 1.47f, 0), new(-0.17f, 1.37f, 0), new(0.17f, 1.37f, 0),
        new(-0.1f, 0.55f, 0), new(0.1f, 0.55f, 0),
    ];

    public static Mesh BuildMesh(bool hasHat)
    {
        var builder = new MeshBuilder();
        Part(Bone.Body, Cloth, 18, new(0.02f, 0.1f), new(0.33f, 0.09f), new(0.3f, 0.3f), new(0.24f, 0.6f),
            new(0.18f, 0.9f), new(0.165f, 1.02f));
        Part(Bone.Body, Sash, 18, new(0.16f, 0.93f), new(0.19f, 0.94f), new(0.19f, 1.04f), new(0.16f, 1.05f));
        Part(Bone.Chest, Cloth, 18, new(0.165f, 1), new(0.19f, 1.18f), new(0.2f, 1.3f), new(0.16f, 1.4f), new(0.06f, 1.46f));
        Part(Bone.Head, Skin, 10, new(0.05f, 1.42f), new(0.05f, 1.52f));
        Part(Bone.Head, Skin, 16, Ball(1.62f, 0.115f, 0.135f));
        Part(Bone.Head, Hair, 16, new(0.122f, 1.62f), new(0.125f, 1.68f), new(0.1f, 1.74f), new(0.04f, 1.775f), new(0, 1.78f));
        if (hasHat)
        {
            Part(Bone.Head, Straw, 20, new(0.36f, 1.68f), new(0.2f, 1.78f), new(0.05f, 1.89f), new(0, 1.9f));
            // The underside of the hat, drawn from the inside out as the hem of the robe is, while
            // the outline above runs from the brim to the tip.
            Part(Bone.Head, Straw, 20, new(0.05f, 1.76f), new(0.36f, 1.68f));
        }
        else
        {
            Part(Bone.Head, Hair, 10, Ball(1.82f, 0.05f, 0.055f));
        }

        foreach (var (arm, foot, side) in new[] { (Bone.LeftArm, Bone.LeftFoot, -1), (Bone.RightArm, Bone.RightFoot, 1) })
        {
            PartAt(new Vector3(0.2f * side, 0, 0), arm, Skin, 8, Ball(0.84f, 0.04f, 0.06f));
            PartAt(new Vector3(0.2f * side, 0, 0), arm, Cloth, 12,
                new(0.03f, 0.92f), new(0.105f, 0.88f), new(0.085f, 1.1f), new(0.07f, 1.3f), new(0.05f, 1.4f), new(0, 1.42f));
            // Boxes do not go through PartAt, so bone and colour are set by hand; the builder
            // would otherwise keep those of the sleeve.
            builder.Bone = (int)foot;
            builder.Colour = Shoe;
            // The box reaches from -0.07 to 0.19 in z, so the toes point toward +z and that is the
            // figure's front.
            builder.AddBox(new Vector3(0.1f * side, 0.05f, 0.06f), new Vector3(0.1f, 0.1f, 0.26f));
        }

        var mesh = builder.Build(hasHat ? "Farmer" : "Scholar");
        // Takes a vertex from the mesh's space to the space of its bone. A shift is enough because
        // the bones are not turned in the rest pose.
        mesh.BindPoses = Array.ConvertAll(Joints, joint => Matrix4x4.Translate(-joint));
        return mesh;

        // Shapes on the body's axis; arms go to PartAt with a centre of their own.
        void Part(Bone bone, Colour colour, int sides, params Vector2[] outline) => PartAt(default, bone, colour, sides, outline);

        void PartAt(Vector3 centre, Bone bone, Colour colour, int sides, params Vector2[] outline)
        {
            (builder.Bone, builder.Colour) = ((int)bone, colour);
            builder.AddLathe(centre, sides, outline);
        }
    }

    /// <param name="dye">Colour of the robe; the material is shared by all.</param>
    public static Villager Add(string name, Mesh mesh, Material material, Colour dye)
    {
        var figure = new SceneObject(name);
        var bones = new Transform[Joints.Length];
        for (var i = 0; i < bones.Length; i++)
        {
            bones[i] = new SceneObject(((Bone)i).ToString()).Transform;
            // Head and arms hang on the chest and follow it; chest and feet hang on the body. The
            // first bone hangs on the figure itself.
            var parent = (Bone)i is Bone.Head or Bone.LeftArm or Bone.RightArm ? (int)Bone.Chest : (int)Bone.Body;
            bones[i].SetParent(i == 0 ? figure.Transform : bones[Math.Min(parent, i - 1)], false);
            // Set in world space while the figure is still at the origin, so it equals the mesh
            // position. The parent already has its place, so it does not drag this bone along
            // later.
            bones[i].Position = Joints[i];
        }

        var skin = (SkinnedMeshRenderer)figure.AddComponent(typeof(SkinnedMeshRenderer));
        (skin.SharedMesh, skin.SharedMaterial, skin.Bones) = (mesh, material, bones);
        // Carries the dye for this renderer alone, so the shared material stays unchanged.
        var block = new PropertyBlock();
        block.SetColour("_Color", dye);
        skin.SetPropertyBlock(block);
        var villager = (Villager)figure.AddComponent(typeof(Villager));
        villager.Bones = bones;
        return villager;
    }

    /// <summary>
    /// Half a circle from bottom to top as a lathe outline. Nine points are 22.5 degrees apart: the
    /// first and last have radius 0 and close the ball, and the fifth has the full width.
    /// Ball(1.62, 0.115, 0.135) reaches from 1.485 to 1.755.
    /// </summary>
    internal static Vector2[] Ball(float height, float width, float half)
    {
        var points = new Vector2[9];
        for (var i = 0; i < points.Length; i++)
        {
            var (sine, cosine) = MathF.SinCos((i / 8f - 0.5f) * MathF.PI);
            points[i] = new Vector2(cosine * width, height + sine * half);
        }

        return points;
    }
}
