/*
 * Creates tweens for rendering objects and for the time scale of another tween. Most methods pick
 * a property from DrivenValues, pack the end value into the Vector4 layout that property expects,
 * and leave the rest to Drive. Fade and BlendTo build on Drive and then adjust the tween before
 * returning it, the one to change alpha alone, the other to mark it as blending. Line colours are
 * the exception: they are set by a callback that runs from 0 to 1.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <content>Cameras, lights, materials, trails, lines, and the speed of another tween.</content>
public static partial class TweenShortcuts
{
    /// <summary>
    /// The end fills all four numbers, but the property reads back only X, so the other three do no
    /// harm. The other single numbers here work the same way.
    /// </summary>
    public static Tweener Aspect(this Camera camera, float end, float duration) =>
        Drive(DrivenValues.Aspect, camera, new Vector4(end), duration);

    public static Tweener Colour(this Material material, Colour end, float duration) =>
        Drive(DrivenValues.MaterialColour, material, end, duration);

    public static Tweener Colour(this Light light, Colour end, float duration) =>
        Drive(DrivenValues.LightColour, light, end, duration);

    /// <summary>The background.</summary>
    public static Tweener Colour(this Camera camera, Colour end, float duration) =>
        Drive(DrivenValues.BackgroundColour, camera, end, duration);

    /// <summary>
    /// The property is an id; DrivenValues.MaterialValue captures it in a new property object for
    /// this tween.
    /// </summary>
    public static Tweener Colour(this Material material, Colour end, int property, float duration) =>
        Drive(DrivenValues.MaterialValue(property), material, end, duration);

    /// <summary>
    /// Looks the id up once, when the tween is made, and then takes the path of the overload with
    /// an id.
    /// </summary>
    public static Tweener Colour(this Material material, Colour end, string property, float duration) =>
        material.Colour(end, PropertyIds.Of(property), duration);

    public static Tweener Colour(this LineRenderer line, ColourPair start, ColourPair end, float duration)
    {
        // Checked at once, because otherwise a null line would only show when the callback first
        // runs, far from the caller.
        ArgumentNullException.ThrowIfNull(line);
        // The start colours come from the caller and are not read from the line. A tween built
        // from a callback has no owner to take as its target, so the line is set as the target for
        // controls that search by it.
        return TweenManager.To(
            fraction =>
            {
                // The full name is needed because Colour alone means the methods of this class
                // here. At fraction 0.25, a channel going from 0 to 1 is set to 0.25.
                line.StartColour = Kelmo.Engine.Colour.Lerp(start.Start, end.Start, fraction);
                line.EndColour = Kelmo.Engine.Colour.Lerp(start.End, end.End, fraction);
            },
            0,
            1,
            duration).SetTarget(line);
    }

    public static Tweener FarClip(this Camera camera, float end, float duration) =>
        Drive(DrivenValues.FarClip, camera, new Vector4(end), duration);

    public static Tweener FieldOfView(this Camera camera, float end, float duration) =>
        Drive(DrivenValues.FieldOfView, camera, new Vector4(end), duration);

    public static Tweener NearClip(this Camera camera, float end, float duration) =>
        Drive(DrivenValues.NearClip, camera, new Vector4(end), duration);

    public static Tweener OrthographicSize(this Camera camera, float end, float duration) =>
        Drive(DrivenValues.OrthographicSize, camera, new Vector4(end), duration);

    /// <summary>
    /// Packed with the same ToVector that the property uses for reading, so start and end have
    /// their numbers in the same order.
    /// </summary>
    public static Tweener PixelRect(this Camera camera, Rect end, float duration) =>
        Drive(DrivenValues.PixelRect, camera, TweenValues.ToVector(end), duration);

    public static Tweener ViewportRect(this Camera camera, Rect end, float duration) =>
        Drive(DrivenValues.ViewportRect, camera, TweenValues.ToVector(end), duration);

    public static Tweener Intensity(this Light light, float end, float duration) =>
        Drive(DrivenValues.Intensity, light, new Vector4(end), duration);

    public static Tweener ShadowStrength(this Light light, float end, float duration) =>
        Drive(DrivenValues.ShadowStrength, light, new Vector4(end), duration);

    public static Tweener Fade(this Material material, float alpha, float duration) =>
        Fade(DrivenValues.MaterialColour, material, alpha, duration);

    /// <summary>
    /// Expects a property whose fourth number is the alpha, since only W is changed.
    /// </summary>
    public static Tweener Fade(this Material material, float alpha, int property, float duration) =>
        Fade(DrivenValues.MaterialValue(property), material, alpha, duration);

    public static Tweener Fade(this Material material, float alpha, string property, float duration) =>
        material.Fade(alpha, PropertyIds.Of(property), duration);

    public static Tweener Float(this Material material, float end, int property, float duration) =>
        Drive(DrivenValues.MaterialFloat(property), material, new Vector4(end), duration);

    public static Tweener Float(this Material material, float end, string property, float duration) =>
        material.Float(end, PropertyIds.Of(property), duration);

    public static Tweener TextureOffset(this Material material, Vector2 end, float duration) =>
        Drive(DrivenValues.TextureOffset, material, new Vector4(end, 0, 0), duration);

    /// <summary>
    /// Passes the name itself and not an id, unlike Colour and Float, because the texture property
    /// is keyed by name.
    /// </summary>
    public static Tweener TextureOffset(this Material material, Vector2 end, string property, float duration) =>
        Drive(DrivenValues.MaterialTextureOffset(property), material, new Vector4(end, 0, 0), duration);

    public static Tweener TextureTiling(this Material material, Vector2 end, float duration) =>
        Drive(DrivenValues.TextureTiling, material, new Vector4(end, 0, 0), duration);

    public static Tweener TextureTiling(this Material material, Vector2 end, string property, float duration) =>
        Drive(DrivenValues.MaterialTextureTiling(property), material, new Vector4(end, 0, 0), duration);

    public static Tweener Vector(this Material material, Vector4 end, int property, float duration) =>
        Drive(DrivenValues.MaterialValue(property), material, end, duration);

    public static Tweener Vector(this Material material, Vector4 end, string property, float duration) =>
        material.Vector(end, PropertyIds.Of(property), duration);

    /// <summary>
    /// Start width in X and end width in Y, the order in which DrivenValues.TrailWidths unpacks
    /// them.
    /// </summary>
    public static Tweener Resize(this TrailRenderer trail, float startWidth, float endWidth, float duration) =>
        Drive(DrivenValues.TrailWidths, trail, new Vector4(startWidth, endWidth, 0, 0), duration);

    public static Tweener TrailTime(this TrailRenderer trail, float end, float duration) =>
        Drive(DrivenValues.TrailTime, trail, new Vector4(end), duration);

    public static Tweener TimeScale(this Tween tween, float end, float duration)
    {
        // The tween being changed is the owner, and the result is a second tween that drives it.
        // The caller gets that second one back, not the one passed in.
        var change = Drive(DrivenValues.TimeScale, tween, new Vector4(end), duration);
        // Whoever got the tween next would get the change too.
        tween.IsRecyclable = false;
        return change;
    }

    public static Tweener BlendColour(this Material material, Colour end, float duration) =>
        BlendTo(DrivenValues.MaterialColour, material, end, duration);

    public static Tweener BlendColour(this Light light, Colour end, float duration) =>
        BlendTo(DrivenValues.LightColour, light, end, duration);

    public static Tweener BlendColour(this Material material, Colour end, int property, float duration) =>
        BlendTo(DrivenValues.MaterialValue(property), material, end, duration);

    /// <summary>
    /// Resolves the name and goes on to the overload with an id, which ends in BlendTo like the
    /// others.
    /// </summary>
    public static Tweener BlendColour(this Material material, Colour end, string property, float duration) =>
        material.BlendColour(end, PropertyIds.Of(property), duration);

    /// <summary>Changes the alpha of a colour alone.</summary>
    internal static Tweener Fade(TweenProperty<Vector4> colour, object owner, float alpha, float duration)
    {
        // With alpha 0.5 the end is (0.5, 0.5, 0.5, 0.5), of which only the last number is meant.
        var tween = Drive(colour, owner, new Vector4(alpha), duration);
        // Limits the change to W. Without it, red, green and blue would be driven to the alpha
        // value too.
        tween.Parts = VectorParts.W;
        return tween;
    }

    /// <summary>
    /// Shared by the BlendColour methods. The end is the full target colour and not a difference,
    /// and a Colour argument converts to Vector4 on the way in.
    /// </summary>
    internal static Tweener BlendTo(TweenProperty<Vector4> property, object owner, Vector4 end, float duration)
    {
        // After this the property is read once more, so BlendsFrom holds the value at the time of
        // this call and not at the tween's first step. The owner must therefore exist and have the
        // type that the property expects.
        var tween = Drive(property, owner, end, duration);
        (tween.Blends, tween.BlendsFrom) = (true, property.Get(owner));
        return tween;
    }
}
