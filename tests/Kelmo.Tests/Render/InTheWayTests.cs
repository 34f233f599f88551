/*
 * Checks that a building between the main camera and its target is hidden, and is shown again once
 * it no longer blocks the view. The test moves the eye, the hero and two buildings in turn; after
 * each move Examine runs one frame, then RunRayExamine, and compares which renderers are enabled.
 * The steps build on each other, because what was hidden last has to be restored by the next
 * examination.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class InTheWayTests(EngineThread engine)
{
    [Fact]
    public void A_house_vanishes_and_returns_as_it_was() => engine.Run(() =>
    {
        _ = new Client();
        ClientUtil.RunRayExamine();
        ClientUtil.ClearRayExamine();
        var eye = new SceneObject("Eye", typeof(Camera)) { Tag = "MainCamera" }.Transform;
        var hero = new SceneObject("Hero").Transform;
        hero.Position = new Vector3(0, 0, 20);
        // Both stand on the line from the eye at 0 to the hero at 20, at 8 and 12; only the nearer
        // one is to vanish.
        var (house, shed) = (Build(8), Build(12));
        var (door, cellar) = (Part(house, true), Part(house, false));
        ClientUtil.RunRayExamine();
        ClientUtil.SetRayExamineTarget(hero, 1);
        Runtime.Current.Step();

        Examine(false, true);
        Assert.False(door.OwnActive || cellar.OwnActive);
        Examine(false, true);
        house.Transform.Position = new Vector3(50, 0, 0);
        Examine(true, false);
        // The door was active before the house vanished and comes back; the cellar was not and
        // stays inactive.
        Assert.True(door.OwnActive && !cellar.OwnActive);

        // Whoever stands within a house does not see it either.
        eye.Position = shed.Transform.Position;
        hero.Position = new Vector3(20, 0, 20);
        Examine(true, false);
        EngineObject.DestroyNow(shed.FindComponent<BoxCollider>());
        Examine(true, true);
        // The middle of (0, 0, 12) and (20, 0, 20) is (10, 0, 16), so the house blocks the view
        // again.
        house.Transform.Position = (eye.Position + hero.Position) / 2;
        Examine(false, true);
        EngineObject.DestroyNow(house);
        ClientUtil.RunRayExamine();
        ClientUtil.SetRayExamineTarget(null, 1);
        ClientUtil.RunRayExamine();
        EngineThread.EndWorld();

        void Examine(bool isHouseShown, bool isShedShown)
        {
            Runtime.Current.Step();
            ClientUtil.RunRayExamine();
            Assert.Equal(
                (isHouseShown, isShedShown),
                (house.FindComponent<MeshRenderer>()!.Enabled, shed.FindComponent<MeshRenderer>()!.Enabled));
        }
    });

    static SceneObject Build(float distance)
    {
        var house = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        house.AddComponent<BoxCollider>();
        house.Transform.Position = new Vector3(0, 0, distance);
        return house;
    }

    static SceneObject Part(SceneObject house, bool isActive)
    {
        var part = new SceneObject("Part");
        part.Transform.SetParent(house.Transform, false);
        part.SetActive(isActive);
        return part;
    }
}
