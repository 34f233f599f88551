/*
 * Holds the pairs of getter and setter through which a tween reads and writes one value of an
 * engine object. Most values travel as a Vector4, whatever their real type: single numbers use X,
 * pairs use X and Y, triples leave W at zero, and colours and rectangles fill all four. Rotations
 * and text keep their own types. The fields hold no object, because the owner is passed to Get and
 * Set, so one instance serves all owners. Material values chosen by id or name are built on demand
 * by the methods, since the key must be captured.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>What tweens change on objects of the engine.</summary>
internal static class DrivenValues
{
    /// <summary>
    /// Reading (1, 2, 3) gives (1, 2, 3, 0). On the way back AsVector3 drops W, so whatever a tween
    /// computes there has no effect.
    /// </summary>
    public static readonly TweenProperty<Vector4> Position = Of<Transform>(
        static transform => new Vector4(transform.Position, 0),
        static (transform, value) => transform.Position = value.AsVector3());

    public static readonly TweenProperty<Vector4> LocalPosition = Of<Transform>(
        static transform => new Vector4(transform.LocalPosition, 0),
        static (transform, value) => transform.LocalPosition = value.AsVector3());

    public static readonly TweenProperty<Vector4> LocalScale = Of<Transform>(
        static transform => new Vector4(transform.LocalScale, 0),
        static (transform, value) => transform.LocalScale = value.AsVector3());

    /// <summary>
    /// Three separate angles rather than a rotation, so the numbers are changed as numbers;
    /// Rotation is the entry that works on the quaternion.
    /// </summary>
    public static readonly TweenProperty<Vector4> Angles = Of<Transform>(
        static transform => new Vector4(transform.EulerAngles, 0),
        static (transform, value) => transform.EulerAngles = value.AsVector3());

    /// <summary>
    /// Goes through LocalEulerAngles, where Angles goes through EulerAngles; a tween must read and
    /// write the same one, or its start value would not match what it sets.
    /// </summary>
    public static readonly TweenProperty<Vector4> LocalAngles = Of<Transform>(
        static transform => new Vector4(transform.LocalEulerAngles, 0),
        static (transform, value) => transform.LocalEulerAngles = value.AsVector3());

    /// <summary>
    /// Typed as Quaternion, so the compiler keeps it out of helpers that take a Vector4 property,
    /// such as TweenShortcuts.BlendTo.
    /// </summary>
    public static readonly TweenProperty<Quaternion> Rotation = new ObjectProperty<Transform, Quaternion>(
        static transform => transform.Rotation, static (transform, value) => transform.Rotation = value);

    public static readonly TweenProperty<Quaternion> LocalRotation = new ObjectProperty<Transform, Quaternion>(
        static transform => transform.LocalRotation, static (transform, value) => transform.LocalRotation = value);

    /// <summary>
    /// A ratio of 1.5 is read as (1.5, 0, 0, 0), and only X is written back.
    /// </summary>
    public static readonly TweenProperty<Vector4> Aspect =
        Number<Camera>(static camera => camera.Aspect, static (camera, value) => camera.Aspect = value);

    public static readonly TweenProperty<Vector4> FarClip =
        Number<Camera>(static camera => camera.FarClip, static (camera, value) => camera.FarClip = value);

    public static readonly TweenProperty<Vector4> FieldOfView =
        Number<Camera>(static camera => camera.FieldOfView, static (camera, value) => camera.FieldOfView = value);

    public static readonly TweenProperty<Vector4> NearClip =
        Number<Camera>(static camera => camera.NearClip, static (camera, value) => camera.NearClip = value);

    public static readonly TweenProperty<Vector4> OrthographicSize =
        Number<Camera>(static camera => camera.OrthographicSize, static (camera, value) => camera.OrthographicSize = value);

    /// <summary>
    /// Both directions use the TweenValues pair, so ToVector and ToRect must agree on the order of
    /// the four numbers. End values have to be packed with the same ToVector.
    /// </summary>
    public static readonly TweenProperty<Vector4> PixelRect = Of<Camera>(
        static camera => TweenValues.ToVector(camera.PixelRect),
        static (camera, value) => camera.PixelRect = TweenValues.ToRect(value));

    public static readonly TweenProperty<Vector4> ViewportRect = Of<Camera>(
        static camera => TweenValues.ToVector(camera.ViewportRect),
        static (camera, value) => camera.ViewportRect = TweenValues.ToRect(value));

    /// <summary>
    /// The colour turns into a Vector4 and back without a helper. Its alpha sits in W, which
    /// TweenShortcuts.Fade relies on.
    /// </summary>
    public static readonly TweenProperty<Vector4> BackgroundColour =
        Of<Camera>(static camera => camera.BackgroundColour, static (camera, value) => camera.BackgroundColour = value);

    public static readonly TweenProperty<Vector4> LightColour =
        Of<Light>(static light => light.Colour, static (light, value) => light.Colour = value);

    public static readonly TweenProperty<Vector4> Intensity =
        Number<Light>(static light => light.Intensity, static (light, value) => light.Intensity = value);

    public static readonly TweenProperty<Vector4> ShadowStrength =
        Number<Light>(static light => light.ShadowStrength, static (light, value) => light.ShadowStrength = value);

    /// <summary>
    /// The material's own Colour property; a colour stored under another shader property goes
    /// through MaterialValue instead.
    /// </summary>
    public static readonly TweenProperty<Vector4> MaterialColour =
        Of<Material>(static material => material.Colour, static (material, value) => material.Colour = value);

    /// <summary>
    /// A pair such as (0.5, 0.25) is read as (0.5, 0.25, 0, 0); AsVector2 takes X and Y and ignores
    /// the rest.
    /// </summary>
    public static readonly TweenProperty<Vector4> TextureOffset = Of<Material>(
        static material => new Vector4(material.MainTextureOffset, 0, 0),
        static (material, value) => material.MainTextureOffset = value.AsVector2());

    public static readonly TweenProperty<Vector4> TextureTiling = Of<Material>(
        static material => new Vector4(material.MainTextureScale, 0, 0),
        static (material, value) => material.MainTextureScale = value.AsVector2());

    /// <summary>
    /// X is the start width and Y the end width. TweenShortcuts.Resize packs its end value in the
    /// same order, so the two must change together.
    /// </summary>
    public static readonly TweenProperty<Vector4> TrailWidths = Of<TrailRenderer>(
        static trail => new Vector4(trail.StartWidth, trail.EndWidth, 0, 0),
        static (trail, value) => (trail.StartWidth, trail.EndWidth) = (value.X, value.Y));

    public static readonly TweenProperty<Vector4> TrailTime =
        Number<TrailRenderer>(static trail => trail.Time, static (trail, value) => trail.Time = value);

    /// <summary>
    /// The owner here is itself a tween, which makes it possible for one tween to speed up or slow
    /// down another.
    /// </summary>
    public static readonly TweenProperty<Vector4> TimeScale =
        Number<Tween>(static tween => tween.timeScale, static (tween, value) => tween.timeScale = value);

    public static readonly TweenProperty<Vector4> AnchoredPosition = Of<UiRect>(
        static rect => new Vector4(rect.AnchoredPosition, 0, 0),
        static (rect, value) => rect.AnchoredPosition = value.AsVector2());

    /// <summary>
    /// Unlike AnchoredPosition, this one carries a third number in Z; writing it sets all three, so
    /// the two entries overlap on X and Y.
    /// </summary>
    public static readonly TweenProperty<Vector4> AnchoredPosition3D = Of<UiRect>(
        static rect => new Vector4(rect.AnchoredPosition3D, 0),
        static (rect, value) => rect.AnchoredPosition3D = value.AsVector3());

    /// <summary>
    /// Separate from AnchorMax, so that either corner can be changed while the other is left alone.
    /// </summary>
    public static readonly TweenProperty<Vector4> AnchorMin = Of<UiRect>(
        static rect => new Vector4(rect.AnchorMin, 0, 0), static (rect, value) => rect.AnchorMin = value.AsVector2());

    public static readonly TweenProperty<Vector4> AnchorMax = Of<UiRect>(
        static rect => new Vector4(rect.AnchorMax, 0, 0), static (rect, value) => rect.AnchorMax = value.AsVector2());

    public static readonly TweenProperty<Vector4> Pivot = Of<UiRect>(
        static rect => new Vector4(rect.Pivot, 0, 0), static (rect, value) => rect.Pivot = value.AsVector2());

    public static readonly TweenProperty<Vector4> SizeDelta = Of<UiRect>(
        static rect => new Vector4(rect.SizeDelta, 0, 0), static (rect, value) => rect.SizeDelta = value.AsVector2());

    public static readonly TweenProperty<Vector4> GraphicColour =
        Of<Graphic>(static graphic => graphic.Colour, static (graphic, value) => graphic.Colour = value);

    public static readonly TweenProperty<Vector4> OutlineColour =
        Of<Outline>(static outline => outline.EffectColour, static (outline, value) => outline.EffectColour = value);

    /// <summary>
    /// Horizontal distance is in X and vertical in Y, with Z and W read as zero and ignored on
    /// writing.
    /// </summary>
    public static readonly TweenProperty<Vector4> OutlineDistance = Of<Outline>(
        static outline => new Vector4(outline.EffectDistance, 0, 0),
        static (outline, value) => outline.EffectDistance = value.AsVector2());

    public static readonly TweenProperty<Vector4> GroupAlpha =
        Number<UiGroup>(static group => group.Alpha, static (group, value) => group.Alpha = value);

    public static readonly TweenProperty<Vector4> FillAmount =
        Number<Image>(static image => image.FillAmount, static (image, value) => image.FillAmount = value);

    /// <summary>
    /// Width goes in X and height in Y. Both are written at each Set, so a tween meant for one of
    /// them must hold the other by its Parts or its end value.
    /// </summary>
    public static readonly TweenProperty<Vector4> FlexibleSize = Of<LayoutElement>(
        static element => new Vector4(element.FlexibleWidth, element.FlexibleHeight, 0, 0),
        static (element, value) => (element.FlexibleWidth, element.FlexibleHeight) = (value.X, value.Y));

    /// <summary>
    /// Packed as FlexibleSize is, width first, so the same end vector layout serves all three size
    /// entries of a layout element.
    /// </summary>
    public static readonly TweenProperty<Vector4> MinSize = Of<LayoutElement>(
        static element => new Vector4(element.MinWidth, element.MinHeight, 0, 0),
        static (element, value) => (element.MinWidth, element.MinHeight) = (value.X, value.Y));

    public static readonly TweenProperty<Vector4> PreferredSize = Of<LayoutElement>(
        static element => new Vector4(element.PreferredWidth, element.PreferredHeight, 0, 0),
        static (element, value) => (element.PreferredWidth, element.PreferredHeight) = (value.X, value.Y));

    /// <summary>
    /// Writes both axes together; HorizontalScroll and VerticalScroll write one axis each, so
    /// tweens on them can run side by side.
    /// </summary>
    public static readonly TweenProperty<Vector4> ScrollPosition = Of<ScrollRect>(
        static view => new Vector4(view.NormalizedPosition, 0, 0),
        static (view, value) => view.NormalizedPosition = value.AsVector2());

    public static readonly TweenProperty<Vector4> HorizontalScroll = Number<ScrollRect>(
        static view => view.HorizontalNormalizedPosition,
        static (view, value) => view.HorizontalNormalizedPosition = value);

    public static readonly TweenProperty<Vector4> VerticalScroll = Number<ScrollRect>(
        static view => view.VerticalNormalizedPosition,
        static (view, value) => view.VerticalNormalizedPosition = value);

    /// <summary>
    /// Writes through the Value property, so whatever its setter does happens at each step of the
    /// tween.
    /// </summary>
    public static readonly TweenProperty<Vector4> SliderValue =
        Number<Slider>(static slider => slider.Value, static (slider, value) => slider.Value = value);

    /// <summary>
    /// Text has no vector form, so it takes a string property of its own and cannot be used where a
    /// Vector4 property is asked for.
    /// </summary>
    public static readonly TweenProperty<string> Text = new ObjectProperty<TextLabel, string>(
        static label => label.Text, static (label, value) => label.Text = value);

    /// <summary>
    /// The lambdas capture the id, so they cannot be static, and a new property object is made at
    /// each call. All four numbers are read and written, which suits both colours and plain
    /// vectors.
    /// </summary>
    public static TweenProperty<Vector4> MaterialValue(int id) =>
        Of<Material>(material => material.GetVector(id), (material, value) => material.SetVector(id, value));

    /// <summary>
    /// As MaterialValue, but for a single number kept in X: a value of 0.3 is read as (0.3, 0, 0,
    /// 0).
    /// </summary>
    public static TweenProperty<Vector4> MaterialFloat(int id) =>
        Number<Material>(material => material.GetFloat(id), (material, value) => material.SetFloat(id, value));

    /// <summary>
    /// Keyed by name rather than by id, because the material's texture calls used here are given
    /// the name. The pair travels in X and Y.
    /// </summary>
    public static TweenProperty<Vector4> MaterialTextureOffset(string name) => Of<Material>(
        material => new Vector4(material.GetTextureOffset(name), 0, 0),
        (material, value) => material.SetTextureOffset(name, value.AsVector2()));

    /// <summary>
    /// The scale of the named texture, packed as the offset is; the two are separate properties and
    /// can be driven at once.
    /// </summary>
    public static TweenProperty<Vector4> MaterialTextureTiling(string name) => Of<Material>(
        material => new Vector4(material.GetTextureScale(name), 0, 0),
        (material, value) => material.SetTextureScale(name, value.AsVector2()));

    /// <summary>
    /// Exists for type inference: with T named at the call, the lambdas need no types of their own
    /// and the Vector4 need not be repeated.
    /// </summary>
    static ObjectProperty<T, Vector4> Of<T>(Func<T, Vector4> get, Action<T, Vector4> set) where T : class => new(get, set);

    /// <summary>
    /// Takes plain float accessors, so that the fields for single numbers need not pack and unpack
    /// a vector in their lambdas.
    /// </summary>
    static NumberProperty<T> Number<T>(Func<T, float> get, Action<T, float> set) where T : class => new(get, set);

    /// <summary>
    /// Adapts a float to the Vector4 that the shared tween code works on. X carries the number, and
    /// the other three are padding.
    /// </summary>
    sealed class NumberProperty<T>(Func<T, float> get, Action<T, float> set) : TweenProperty<Vector4> where T : class
    {
        /// <summary>
        /// The cast throws for an owner of another type. A null passes the cast and reaches the
        /// getter, so the owner must not be null.
        /// </summary>
        public override Vector4 Get(object? source) => new(get((T)source!), 0, 0, 0);

        /// <summary>
        /// Y, Z and W are ignored, which is why callers may fill an end value with the same number
        /// four times.
        /// </summary>
        public override void Set(object? sink, Vector4 value) => set((T)sink!, value.X);
    }
}
