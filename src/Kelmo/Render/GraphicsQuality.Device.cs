/*
 * Holds a snapshot of what the device reports and turns it into text. ReadDeviceInfo fills the
 * fields; until it runs they keep their defaults, which claim support for image effects, render
 * textures and stencil. DeviceInfoText and DumpSettings both format the table from DeviceLines, so
 * a line added there appears in both.
 */
using Kelmo.Engine;

namespace Kelmo;

public partial class GraphicsQuality
{
    public string? mDeviceModel = "";
    public string? mProcessorType = "";
    public int mProcessorCount;

    /// <summary>The processor's clock in megahertz.</summary>
    public int mDeviceInfoValue;

    public double mDeviceSizeMB;
    public int mSystemMemoryMB;
    public string? mGraphicsDeviceVersion = "";
    public string? mGraphicsDeviceName = "";
    public int mGraphicsMemoryMB;

    /// <summary>For scripts alone.</summary>
    public int mGraphicsInfoValue;

    public bool mSupportsImageEffects = true;
    public bool mSupportsRenderTextures = true;
    public int mStencilSupport = 1;

    /// <summary>
    /// Both flags must hold; once ReadDeviceInfo has run, the image effects alone decide.
    /// </summary>
    public bool SupportsImageEffects() => mSupportsImageEffects && mSupportsRenderTextures;

    public bool SupportsStencil() => mStencilSupport > 0;

    /// <summary>
    /// Leaves mGraphicsInfoValue untouched, so that keeps whatever was assigned to it.
    /// </summary>
    public void ReadDeviceInfo()
    {
        mProcessorType = SystemInfo.ProcessorType;
        mDeviceModel = SystemInfo.DeviceModel;
        mProcessorCount = SystemInfo.ProcessorCount;
        mDeviceInfoValue = AndroidBridge.GetDeviceInfoInt();
        // Kilobytes to megabytes: 1536 becomes 1.5. The factor is a power of two and therefore
        // exact as a float.
        mDeviceSizeMB = AndroidBridge.GetDeviceSizeKB() * (1 / 1024f);
        mGraphicsDeviceName = SystemInfo.GraphicsDeviceName;
        mGraphicsDeviceVersion = SystemInfo.GraphicsDeviceVersion;
        mSystemMemoryMB = SystemInfo.SystemMemorySize;
        mGraphicsMemoryMB = SystemInfo.GraphicsMemorySize;
        mSupportsImageEffects = SystemInfo.ImageEffects;

        // The renderer cannot do without these two.
        mSupportsRenderTextures = true;
        mStencilSupport = 1;
    }

    /// <summary>
    /// Numbers are formatted in the current culture, so the device size may show a decimal comma.
    /// </summary>
    public string DeviceInfoText() =>
        string.Join("; ", DeviceLines().Select(static line => string.Format(line.Format, line.Values)));

    public void DumpSettings()
    {
        foreach (var (format, values) in DeviceLines())
            ClientLog.Info(format, values);
        ClientLog.Info(
            "Image effects: {0}, render textures: {1}, stencil: {2}, instancing: {3}",
            mSupportsImageEffects, mSupportsRenderTextures, mStencilSupport, SystemInfo.Instancing);
        // These come from the engine at the moment of the call, not from the snapshot.
        ClientLog.Info(
            "Anisotropic filtering: {0}, anti-aliasing: {1}, quality: {2}",
            Quality.AnisotropicMode, Quality.AntiAliasing, Quality.Level);
    }

    (string Format, object?[] Values)[] DeviceLines() =>
    [
        ("Processor: {0}; device: {1}", [mProcessorType, mDeviceModel]),
        ("Cores: {0} at {1} MHz; device size: {2:F1} MB", [mProcessorCount, mDeviceInfoValue, mDeviceSizeMB]),
        ("Graphics: {0}, {1}, {2}", [mGraphicsDeviceName, mGraphicsDeviceVersion, mGraphicsInfoValue]),
        ("Memory: {0} MB, graphics {1} MB", [mSystemMemoryMB, mGraphicsMemoryMB]),
    ];
}
