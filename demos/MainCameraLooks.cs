/*
 * Offers a list of picture effects for the village scene, each a name with an action that begins
 * it. Build hands the list to Turns and then switches the scene's own fog off. Most looks go
 * through ScreenEffectManager; the evening one adds a pass to the main camera and gives it a
 * colour table computed here.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class MainCameraLooks : Demo
{
    static readonly (string Name, Action Begin)[] Looks =
    [
        ("Plain", static () => ScreenEffectManager.SetNoOpSwitch(true)),
        ("Fog in the distance and in the hollows", Fog),
        ("Glow", Glow),
        ("Evening, by a colour table", Evening),
        ("Colours", static () => ScreenEffectManager.SetColourScreen(true, 0.4f, 1.1f, 1.3f)),
        ("All together", static () =>
        {
            Fog();
            Glow();
            Evening();
        }),
    ];

    public override string Summary => "the village with fog, glow and evening light, one after the other";

    public override void Build()
    {
        Turns.Begin(Looks);
        RenderSettings.Fog = false;
    }

    static void Fog() =>
        ScreenEffectManager.SetHeightFog(true, 8, 1.2f, 60, 14, 2.5f, new Colour(0.8f, 0.85f, 0.9f), false, false);

    static void Glow() => ScreenEffectManager.SetBloom(true, 5, 0.92f, 0.1f, 0, 7, Colour.Clear, false);

    static void Evening()
    {
        ScreenEffectManager.SetNoOpSwitch(true);
        Camera.Main!.SceneObject.AddComponent<ColourTablePass>().table = EveningTable();
    }

    /// <summary>Dark blue shadows, and light like fire.</summary>
    static Texture2D EveningTable()
    {
        // Holds 16 steps of each colour in a strip of 256 by 16 pixels: red runs within a tile,
        // blue from tile to tile, green by rows. At i = 1000, x is 232 and y is 3, which gives red
        // 8, green 3 and blue 14, each divided by 15.
        const int side = 16;
        var table = new Texture2D(side * side, side, TextureFormat.Rgba32, mipChain: false);
        for (var i = 0; i < side * side * side; i++)
        {
            var (x, y) = (i % (side * side), i / (side * side));
            var colour = new Colour(x % side, y, x / side) * (1f / (side - 1));
            var light = colour.R * 0.3f + colour.G * 0.59f + colour.B * 0.11f;
            // Black comes out as (0, 0, 0.06), so shadows keep some blue; white comes out as (1.1,
            // 0.75, 0.61), which is warm.
            table.SetPixel(x, y, new Colour(
                colour.R * (0.55f + light * 0.55f), colour.G * (0.45f + light * 0.3f), colour.B * 0.55f + 0.06f));
        }

        table.Apply();
        return table;
    }
}
