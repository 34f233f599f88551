namespace Kelmo;

/// <summary>When a material is drawn among the transparent ones: <see cref="Front"/> first, so that others cover it.</summary>
public enum MaterialLayer
{
    Front = 0,
    Middle = 1,
    Back = 2,

    /// <summary>After panels.</summary>
    UI = 3,
}
