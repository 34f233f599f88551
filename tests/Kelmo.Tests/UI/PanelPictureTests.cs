/*
 * Compares whole screens and clicks for panels opened through scripts. The first test shows five
 * panels in a fixed order, then in twelve shuffled ones, and expects the same pixels. World.Show
 * opens them, holds the gate's door down, takes the picture and closes everything again.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class PanelPictureTests(EngineThread engine)
{
    static readonly string[] Panels = ["gate", "shop", "inn", "plain", "box"];

    /// <summary>Each on a layer of its own. Meanwhile others come and go, and with them what is in memory.</summary>
    [Fact]
    public void Panels_look_the_same_in_whatever_order_they_were_opened() => engine.Run(() =>
    {
        _ = new Client();
        ProjectLayers.Fill();
        using var world = new World();
        world.Install();
        // The fixed seed makes each run repeat the same orders and interruptions.
        var random = new Random(3);
        var first = world.Show(Panels, random);
        // Pixels lie row by row, so this is x 140, y 360: the door, 500 left of the middle at 640,
        // green while pressed.
        Assert.Equal(new Colour32(0, 255, 0), first[360 * 1280 + 140]);
        for (var round = 0; round < 12; round++)
            Assert.Equal(first, world.Show([.. Panels.OrderBy(_ => random.Next())], random));
    });

    [Fact]
    public void Clear_corners_take_no_clicks() => engine.Run(() =>
    {
        _ = new Client();
        ProjectLayers.Fill();
        using var world = new World();
        world.Install();
        world.Open("lamp", 4);
        PanelWorld.Step(3);
        Assert.Equal("light", UIUtil.RaycastAll(new Vector2(640, 360)).Single().SceneObject!.Name);
        // The image covers x 540 to 740 and y 260 to 460. This point is 20 inside, about pixel 1
        // of 16, within the clear margin of 4.
        Assert.Empty(UIUtil.RaycastAll(new Vector2(560, 280)));
    });

    sealed class World : PanelWorld
    {
        /// <summary>The door of the gate is held down: its picture lies in an atlas of others.</summary>
        public Colour32[] Show(string[] order, Random random)
        {
            foreach (var name in order)
            {
                // The layer follows from the place in Panels, not from the order of opening, so
                // the stacking stays equal.
                Open(name, Array.IndexOf(Panels, name) + 1);
                if (random.Next(3) == 0)
                {
                    Open("other", 9, Panels[random.Next(Panels.Length)]);
                    Run("close(list.other)");
                }

                if (random.Next(3) == 0)
                    Manager.Expire(GameClock.RealTime + 1000);
            }

            Run("close(list.box)");
            Sight.Close();
            MoveTo(140, 360);
            Press();
            Step(10);
            var screen = Sight.Of(static () => Step());
            Release();
            MoveTo(-5, -5);
            Run("for _, panel in pairs(list) do close(panel) end");
            Step(2);
            if (random.Next(2) == 0)
                Manager.Expire(GameClock.RealTime + 1000);
            return
            [
                .. from y in Enumerable.Range(0, screen.Height)
                from x in Enumerable.Range(0, screen.Width)
                select (Colour32)screen[x, y],
            ];
        }

        public void Open(string name, int layer, string? view = null)
        {
            // The global list keeps the panels by name, so that later scripts can close them.
            Run($"list = list or {{}} list.{name} = open('{view ?? name}', {layer})");
            WaitFor($"{view ?? name}:loaded");
        }
    }
}
