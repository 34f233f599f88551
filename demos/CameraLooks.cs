/*
 * Divides the picture into twelve cells and shows the same village in each through a different
 * camera effect. Build leaves the first cell to the main camera and makes a child camera for each
 * further entry of Looks. Each child carries a Look component, which removes the camera's effects
 * every three seconds and calls the entry's Begin to add them afresh.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class CameraLooks : Demo
{
    /// <summary>
    /// The grid must have room for all entries of Looks, now 4 * 3 = 12. The label positions in
    /// Build also rest on these numbers, with 320 and 240 as the size of a cell.
    /// </summary>
    const int Columns = 4, Rows = 3;

    /// <summary>
    /// The first entry has to be the plain one, because Build shows it through the main camera and
    /// does not call its Begin.
    /// </summary>
    static readonly (string Name, Action<SceneObject> Begin)[] Looks =
    [
        ("Plain", static _ => { }),
        ("Red flash", Add<RedScreenEffect>()),
        ("Grey fade", static eye => eye.AddComponent<GrayScreenEffect>().Fade(2, 1)),
        ("Blur", Add<BlurScreenEffect>()),
        ("Rapid blur", Add<RapidBlurEffect>()),
        ("Fade-out", static eye => eye.AddComponent<ScreenFadeOut>().Speed = 0.5f),
        ("Lightning", static eye => eye.AddComponent<RainLightScreenEffect>().Flash(2, 2, 4, isLong: true)),
        ("Bloom", Add<BloomEffect>()),
        ("Fast bloom", static eye => eye.AddComponent<FastBloomEffect>().threshold = 0.6f),
        ("Bloom of models", static eye => eye.AddComponent<BloomEffectSec>().Threshold = 0.9f),
        ("Colours", static eye =>
        {
            var colours = eye.AddComponent<ColourScreenEffect>();
            (colours.saturation, colours.contrast, colours.addColorValue) = (1.5f, 1.2f, 0.15f);
            colours.addColor = new Colour(1, 0.5f, 0);
        }),
        ("Grey and bloom", static eye =>
        {
            eye.AddComponent<GrayScreenEffect>();
            eye.AddComponent<BloomEffectSec>().Threshold = 0.9f;
        }),
    ];

    public override string Summary =>
        "the village through each effect that a camera can have; they begin anew every three seconds";

    public override void Build()
    {
        var page = Workshop.OpenOverVillage();
        var main = Camera.Main!;
        for (var i = 0; i < Looks.Length; i++)
        {
            var (column, row) = (i % Columns, i / Columns);
            Workshop.Label(page, Looks[i].Name, column * 320 + 8, row * 240 + 4, 300, 24, 18);
            // The viewport counts from the bottom and the labels from the top, so rows are turned
            // over: row 0 starts at 2/3 and row 2 at 0.
            var place = new Rect((float)column / Columns, 1 - (row + 1f) / Rows, 1f / Columns, 1f / Rows);
            if (i == 0)
                main.ViewportRect = place;
            else
                AddCamera(main, place).Begin = Looks[i].Begin;
        }
    }

    static Look AddCamera(Camera main, Rect place)
    {
        var eye = new SceneObject("Look", typeof(Camera));
        // The new camera keeps its zero offset from the main one, so it shows the same view and
        // moves along with it.
        eye.Transform.SetParent(main.Transform, false);
        var camera = eye.FindComponent<Camera>()!;
        (camera.FieldOfView, camera.ViewportRect) = (main.FieldOfView, place);
        return eye.AddComponent<Look>();
    }

    /// <summary>
    /// Short form for effects that need no settings.
    /// </summary>
    static Action<SceneObject> Add<T>() where T : CameraEffect => static eye => eye.AddComponent<T>();

    public sealed class Look : ScriptComponent
    {
        const float Seconds = 3;

        /// <summary>
        /// Starts at zero, so the effect begins on the first frame.
        /// </summary>
        float next;

        public Action<SceneObject>? Begin { get; set; }

        protected override void OnFrame()
        {
            if (GameClock.Time < next)
                return;
            next = GameClock.Time + Seconds;
            // The old effects are gone before Begin adds new ones; otherwise they would pile up
            // with each turn.
            foreach (var effect in SceneObject.Components(typeof(CameraEffect)))
                EngineObject.DestroyNow(effect);
            Begin?.Invoke(SceneObject);
        }
    }
}
