using Kelmo.Engine;

namespace UILib;

/// <summary>Shows sprites in turn on the image of its object.</summary>
public class UISequenceFrame : ScriptComponent
{
    public Sprite?[]? sprites;

    /// <summary>Game seconds for which each one stays.</summary>
    public float interval = 0.5f;

    Image? targetImage;
    float elapsed;
    int frameIndex;

    protected override void OnCreated() => targetImage = SceneObject.FindComponent<Image>();

    protected override void OnFrame()
    {
        if (sprites is not { Length: > 0 })
            return;
        elapsed += GameClock.FrameTime;
        if (elapsed < interval)
            return;
        elapsed = 0;
        frameIndex = (frameIndex + 1) % sprites.Length;
        if (targetImage != null)
            targetImage.Sprite = sprites[frameIndex];
    }
}
