using System.Numerics;
using Kelmo;
using Kelmo.Engine;

namespace UILib;

/// <summary>
/// Shows a texture, and nothing without one. The part that takes clicks may be smaller than the picture.
/// </summary>
public class RawImage : Kelmo.Engine.RawImage, ILocationFilter
{
    const float SmallestArea = 1e-10f;

    static readonly ClientValue<Texture2D?> defaultTexture = new(default(Texture2D?));

    /// <summary>A texture that a helper assigns also sets the size.</summary>
    public bool autoNativeSize;

    /// <summary>Around the pivot; zero for the whole picture.</summary>
    public Vector2 eventSize;

    public void SetEventSize(float x, float y) => eventSize = new Vector2(x, y);

    public bool IsLocationValid(Vector2 screenPoint, Camera? camera)
    {
        if (!UiRectUtility.ScreenToLocal(UiRect, screenPoint, camera, out var point) || !UiRect.Rect.Contains(point))
            return false;
        return eventSize.LengthSquared() < SmallestArea
            || new Rect(-UiRect.Pivot * eventSize, eventSize).Contains(point);
    }

    /// <summary>Fully transparent.</summary>
    public static Texture2D DefaultTexture
    {
        get
        {
            if (defaultTexture.Value != null)
                return defaultTexture.Value;
            defaultTexture.Value = new Texture2D(4, 4, TextureFormat.Alpha8, false) { Name = "transparent" };
            defaultTexture.Value.SetPixels(new Colour[16]);
            defaultTexture.Value.Apply();
            return defaultTexture.Value;
        }
    }

    public override Texture? MainTexture =>
        Texture == null && Material.OrNull()?.MainTexture == null ? DefaultTexture : base.MainTexture;
}
