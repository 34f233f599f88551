/*
 * Pairs one rectangle with a landscape and a portrait snapshot; Capture fills one of them from a
 * live rectangle, and Apply writes the chosen one back to the target.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A rectangle with its two layouts.</summary>
[Stored]
public sealed class OrientationRectTransformAdapter
{
    public UiRect? target;
    public OrientationAdapterConfigRectTransform landscapeConfig;
    public OrientationAdapterConfigRectTransform portraitConfig;

    public void Apply(bool isPortrait)
    {
        // Without a target, there is nothing to lay out and the call has no effect.
        if (target != null)
            (isPortrait ? portraitConfig : landscapeConfig).Apply(target);
    }

    /// <summary>For authors: keeps how a rectangle is laid out now.</summary>
    public void Capture(UiRect rect, bool isPortrait)
    {
        if (isPortrait)
            portraitConfig = new(rect);
        else
            landscapeConfig = new(rect);
    }

    public void CopyLandscapeToPortrait() => portraitConfig = landscapeConfig;

    public bool IsSame() => landscapeConfig.IsCloseTo(portraitConfig);
}
