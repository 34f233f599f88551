/*
 * Checks components that turn an object to the camera or choose which part of a texture it shows.
 * Each test has its own world and lets frames pass before it looks, because the components do
 * their work as frames run. Billboards are built directly in code by a local function, while the
 * texture tests play the effects scroll and still, and compare against the numbers written in
 * those samples. Window reads the texture offset from a renderer's property block, and AssertNear
 * compares directions with a small tolerance.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Pictures that turn, and textures that move over them.</summary>
public sealed class FacingEffectTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_side_of_the_object_faces_the_camera()
    {
        var eye = new SceneObject("Camera", typeof(Camera)) { Tag = "MainCamera" }.Transform;
        eye.Position = new Vector3(3, 4, -5);
        eye.LookAt(new Vector3(1, 0, 0));
        foreach (var (axis, side) in new[]
        {
            (BillboardAxis.AXIS_FORWARD, Vector3.UnitZ), (BillboardAxis.AXIS_BACK, -Vector3.UnitZ),
            (BillboardAxis.AXIS_RIGHT, Vector3.UnitX), (BillboardAxis.AXIS_LEFT, -Vector3.UnitX),
            (BillboardAxis.AXIS_UP, Vector3.UnitY), (BillboardAxis.AXIS_DOWN, -Vector3.UnitY),
        })
        {
            // By default the chosen side points the way the camera looks, wherever the object
            // stands. With m_bCameraLookAt it points from the object to the camera; the signs
            // stand at the origin, so that direction is simply the camera's position, normalised.
            AssertNear(eye.Forward, Sign(sign => sign.m_FrontAxis = axis).DirectionToWorld(side));
            var looking = Sign(sign => (sign.m_FrontAxis, sign.m_bCameraLookAt) = (axis, true));
            AssertNear(Vector3.Normalize(eye.Position), looking.DirectionToWorld(side));
        }

        var standing = Sign(static sign => sign.m_bFixedStand = true);
        AssertNear(Vector3.UnitY, standing.Up);
        // A standing sign only turns about the vertical, so the height is taken out of the
        // camera's direction before comparing.
        AssertNear(Vector3.Normalize(eye.Forward with { Y = 0 }), standing.Forward);
        var turning = Sign(static sign => (sign.m_RatationMode, sign.m_fRotationValue) = (BillboardRotation.ROTATE, 90));
        // Sign has already run one frame, so this makes 50, in which the sign turns by 90 degrees:
        // its top ends up at the camera's left while its front stays where it was.
        world.Frames(49);
        AssertNear(-eye.Right, turning.Up);
        AssertNear(eye.Forward, turning.Forward);

        Transform Sign(Action<NcBillboard> choose)
        {
            var made = new SceneObject("Sign");
            // Kept inactive until its fields are set, so the component does not start with default
            // values.
            made.SetActive(false);
            choose(made.AddComponent<NcBillboard>());
            made.SetActive(true);
            world.Frames(1);
            return made.Transform;
        }
    }

    [Fact]
    public void Textures_scroll_to_their_end_and_tiles_keep_their_size()
    {
        world.Load("scroll");
        // The second round checks that an effect played again starts afresh, although the first
        // one scrolled its texture and changed a scale.
        for (var round = 0; round < 2; round++)
        {
            world.Run("effect = play('scroll', { PlayMode = 0 })");
            var node = world.NodeOf("effect").Transform;
            world.Frames(26);
            // The sample starts at an offset of 0.25, so half a texture has gone by.
            Assert.Equal(new Vector4(2, 1, 0.75f, 0), Window(node.Find("runs")!));
            Assert.Equal(180, node.Find("runs")!.EulerAngles.Y, 0.1f);
            Assert.Equal(new Vector4(3, 3, 0, 0), Window(node.Find("tiles")!));
            // The width goes from 2 to 4, so the tiles across must double from 3 to 6 to keep
            // their size.
            node.Find("tiles")!.LocalScale = new Vector3(4, 1, 1);
            world.Frames(20);
            Assert.Equal(new Vector4(6, 3, 0, 0), Window(node.Find("tiles")!));
            Assert.True(node.SceneObject.Active);
            // After 26 + 20 = 46 frames the effect was still active; after 54 it is over and one
            // instance waits in the cache, in the second round as in the first.
            world.Frames(8);
            Assert.False(node.SceneObject.Active);
            Assert.Equal(1, world.Effects.Cache.Count("scroll#middle"));
        }
    }

    [Fact]
    public void One_frame_of_a_sprite_stays()
    {
        world.Load("still");
        world.Run("effect = play('still', { PlayMode = 3 })");
        world.Frames(20);
        var node = world.NodeOf("effect");
        // The sample picks sprite 1 and frame 2, counted from zero, which is Frame(4) and begins
        // at 0.4. Sprite 0 has only two frames, so after the switch its last one shows, at 0.1.
        Assert.Equal(0.4f, Left());
        Assert.True(node.FindComponent<NcSpriteFactory>()!.SetSprite(0, runEffect: false));
        Assert.Equal(0.1f, Left());

        float Left() => node.FindComponent<MeshFilter>()!.SharedMesh!.GetUvs(0)[0].X;
    }

    /// <summary>
    /// Reads the values set on this renderer alone and not those of its material. Only the
    /// horizontal offset is rounded, as it is the one that moves with time.
    /// </summary>
    static Vector4 Window(Transform part)
    {
        var block = new PropertyBlock();
        part.FindComponent<MeshRenderer>()!.GetPropertyBlock(block);
        var window = block.GetVector("_Texture_ScaleOffset");
        return new Vector4(window.X, window.Y, MathF.Round(window.Z, 3), window.W);
    }

    static void AssertNear(Vector3 expected, Vector3 value) =>
        Assert.True(Vector3.Distance(expected, value) < 1e-3f, $"{value}, not {expected}");
}
