/*
 * Answers questions about the machine and what its graphics can do. Facts about the hardware come
 * from Machine, the runtime and the current GraphicsDevice, with a fallback wherever the source
 * may be missing; many graphics abilities are constants that describe what the engine offers. The
 * members are static, and those that depend on the device look it up at each access, so their
 * answers can change once a device exists. Only DeviceId writes anything: it stores a new
 * identifier when the preferences hold none.
 */
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The machine and its graphics device. Memory in megabytes, frequency in megahertz.</summary>
public sealed class SystemInfo
{
    const string DeviceIdKey = "device id";

    /// <summary>Stands for an identifier that the machine does not give.</summary>
    public static string UnknownId => "unknown";

    /// <summary>0 to 1; -1 without a battery.</summary>
    public static float BatteryLevel => Machine.BatteryLevel;

    public static BatteryStatus BatteryStatus => Machine.BatteryStatus;

    public static string OsName => RuntimeInformation.OSDescription;

    public static OsFamily OsFamily =>
        OperatingSystem.IsLinux() ? OsFamily.Linux
        : OperatingSystem.IsWindows() ? OsFamily.Windows
        : OperatingSystem.IsMacOS() ? OsFamily.MacOs
        : OsFamily.Other;

    /// <summary>
    /// Without a model name the architecture stands in, such as X64 or Arm64.
    /// </summary>
    public static string ProcessorType => Machine.ProcessorType ?? RuntimeInformation.ProcessArchitecture.ToString();

    public static int ProcessorFrequency => Machine.ProcessorMegahertz;

    public static int ProcessorCount => Environment.ProcessorCount;

    /// <summary>
    /// Read once when the type is initialised, unlike the battery, which is asked at every access.
    /// </summary>
    public static int SystemMemorySize { get; } = Machine.MemoryMegabytes;

    /// <summary>Random, made once for this machine's user.</summary>
    public static string DeviceId
    {
        get
        {
            // The first call stores 32 hexadecimal digits without dashes, and later calls return
            // the same ones. If the key is removed from the preferences, the next call makes
            // another identity.
            if (!Preferences.Has(DeviceIdKey))
                Preferences.SetText(DeviceIdKey, Guid.NewGuid().ToString("N"));
            return Preferences.GetText(DeviceIdKey);
        }
    }

    public static string DeviceName => Environment.MachineName;

    /// <summary>
    /// The model comes from a Linux file, so other systems get "PC".
    /// </summary>
    public static string DeviceModel => Machine.Model ?? "PC";

    public static bool HasAccelerometer => false;

    public static bool HasGyroscope => false;

    public static bool HasLocation => false;

    public static bool HasVibration => false;

    public static bool HasAudio => true;

    public static DeviceType DeviceType => DeviceType.Desktop;

    /// <summary>The device does not tell: a quarter of the system's memory, as if it were shared.</summary>
    public static int GraphicsMemorySize => SystemMemorySize / 4;

    /// <summary>
    /// Empty, not null, while there is no graphics device; the vendor and the version do the same.
    /// </summary>
    public static string GraphicsDeviceName => GraphicsDevice.Current?.Name ?? "";

    public static string GraphicsVendor => GraphicsDevice.Current?.Vendor ?? "";

    public static int GraphicsDeviceNumber => 0;

    public static int GraphicsVendorNumber => 0;

    public static GraphicsDeviceType GraphicsDeviceType =>
        GraphicsDevice.Current == null ? GraphicsDeviceType.None : GraphicsDeviceType.OpenGl;

    public static bool UvStartsAtTop => false;

    public static string GraphicsDeviceVersion => GraphicsDevice.Current?.Version ?? "";

    /// <summary>The version of the shader language.</summary>
    public static int ShaderLevel => 330;

    public static bool GraphicsMultiThreaded => false;

    public static bool HiddenSurfaceRemoval => false;

    public static bool DynamicUniformIndexing => true;

    /// <summary>
    /// Needs a device that does not draw in memory. Without a device the pattern fails on null, so
    /// the answer is false then too.
    /// </summary>
    public static bool Shadows => GraphicsDevice.Current is { DrawsInMemory: false };

    public static bool RawShadowDepth => true;

    public static bool MotionVectors => false;

    public static bool RenderToCubeMap => true;

    public static bool ImageEffects => true;

    public static bool Textures3D => false;

    public static bool TextureArrays => false;

    public static bool RenderTextures3D => false;

    public static bool CubeMapArrays => false;

    public static TextureCopyKinds CopyKinds => TextureCopyKinds.Basic;

    public static bool ComputeShaders => false;

    public static bool Instancing => true;

    public static bool HardwareQuads => false;

    public static bool Index32 => true;

    public static bool SparseTextures => false;

    public static int RenderTargetCount => 1;

    public static bool SeparateBlend => false;

    public static int MultisampledTextures => 0;

    public static bool MultisampleAutoResolve => false;

    public static int MirrorOnce => 0;

    public static bool ReversedDepth => false;

    public static NonPowerOfTwoSupport NonPowerOfTwo => NonPowerOfTwoSupport.Full;

    /// <summary>
    /// Belongs to the class and not to a device, so it can be asked before one exists. The cube map
    /// size below falls back on it for the same reason.
    /// </summary>
    public static int MaxTextureSize => GraphicsDevice.LargestTexture;

    public static int MaxCubeMapSize => GraphicsDevice.Current?.MaxCubeMapSize ?? GraphicsDevice.LargestTexture;

    public static bool AsyncCompute => false;

    public static bool GraphicsFences => false;

    public static bool AsyncReadBack => false;

    public static bool MipStreaming => false;

    /// <summary>
    /// A number cast to the enum without a member of its own is refused; every named format is
    /// accepted.
    /// </summary>
    public static bool SupportsRenderFormat(RenderFormat format) => Enum.IsDefined(format);

    /// <summary>
    /// Depth is the one named format that cannot be blended.
    /// </summary>
    public static bool SupportsBlending(RenderFormat format) => Enum.IsDefined(format) && format != RenderFormat.Depth;

    public static bool SupportsTextureFormat(TextureFormat format) => Enum.IsDefined(format);

    /// <summary>
    /// Both values must be named members. Depth passes for Sample and Render and fails for Blend
    /// only.
    /// </summary>
    public static bool SupportsFormat(GraphicsFormat format, FormatUsage usage) =>
        Enum.IsDefined(format) && Enum.IsDefined(usage) && (usage != FormatUsage.Blend || format != GraphicsFormat.Depth);
}
