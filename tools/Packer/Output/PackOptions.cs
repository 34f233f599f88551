namespace Kelmo.Packer;

/// <summary>How the package hides its resources. All zero: not at all.</summary>
internal sealed record PackOptions(uint TextKey = 0, uint BundleKey = 0, int Offset = 0, bool IsRemapped = false)
{
    public bool IsPlain => this == new PackOptions();
}
