/*
 * Cycles the main camera through a list of named looks, two seconds each. Begin attaches the
 * component and hands it the looks and a title label; OnFrame then clears the last look and starts
 * the next.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Shows the village in one look after the other.</summary>
public sealed class Turns : ScriptComponent
{
    const float Seconds = 2;

    (string Name, Action Begin)[] looks = [];
    TextLabel? title;
    int turn;

    /// <summary>
    /// The list must not be empty, because OnFrame takes a remainder by its length.
    /// </summary>
    public static void Begin((string Name, Action Begin)[] looks)
    {
        var page = Workshop.OpenOverVillage();
        var turns = Camera.Main!.SceneObject.AddComponent<Turns>();
        (turns.looks, turns.title) = (looks, Workshop.Label(page, "", 12, 8, 800, 40, 24));
    }

    protected override void OnFrame()
    {
        // Look number n waits for clock time n * 2, so the first starts at once.
        if (GameClock.Time < turn * Seconds)
            return;
        // The counter keeps growing and the remainder wraps it: with three looks, turn 3 shows the
        // first again.
        var (name, begin) = looks[turn++ % looks.Length];
        title!.Text = name;
        // Removes the previous look's effects before begin adds new ones, or the looks would pile
        // up.
        ScreenEffectManager.RemoveEffect();
        foreach (var effect in SceneObject.Components(typeof(CameraEffect)))
            EngineObject.DestroyNow(effect);
        begin();
    }
}
