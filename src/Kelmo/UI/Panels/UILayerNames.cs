/*
 * Supplies the words that UIRoot puts after the number in the names of its layer objects. Each
 * text equals its constant's name through nameof, so renaming a constant renames the object too.
 */
namespace Kelmo;

/// <summary>What the ten UI layers are for, from back to front.</summary>
public static class UILayerNames
{
    public const string UILowest = nameof(UILowest);
    public const string UIBottom = nameof(UIBottom);
    public const string UINormal = nameof(UINormal);
    public const string UITop = nameof(UITop);
    public const string UIFullScreen = nameof(UIFullScreen);
    public const string UIHighest = nameof(UIHighest);
    public const string UIPopup = nameof(UIPopup);
    public const string UILoading = nameof(UILoading);
    public const string UITips = nameof(UITips);
    public const string UISystem = nameof(UISystem);
}
