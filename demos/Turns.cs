using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Shows the village in one look after the other.</summary>
public sealed class Turns : ScriptComponent
{
    const float Seconds = 2;

    (string Name, Action Begin)[] looks = [];
    TextLabel? title;
    int turn;

    public static void Begin((string Name, Action Begin)[] looks)
    {
        var canvas = Workshop.Open();
        EngineObject.Destroy(canvas.Camera!.SceneObject);
        canvas.RenderMode = CanvasRenderMode.OverScreen;
        new Village().Build();
        var eye = Camera.Main!.SceneObject;
        EngineObject.Destroy(eye.FindComponent<AfternoonLight>());
        var turns = eye.AddComponent<Turns>();
        (turns.looks, turns.title) = (looks, Workshop.Label(Workshop.Page(canvas), "", 12, 8, 800, 40, 24));
    }

    protected override void OnFrame()
    {
        if (GameClock.Time < turn * Seconds)
            return;
        var (name, begin) = looks[turn++ % looks.Length];
        title!.Text = name;
        ScreenEffectManager.RemoveEffect();
        foreach (var effect in SceneObject.Components(typeof(CameraEffect)))
            EngineObject.DestroyNow(effect);
        begin();
    }
}
