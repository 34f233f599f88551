/*
 * Keeps the streaming settings without acting on them and answers memory questions from the
 * textures that exist now. TotalMemory adds up their sizes, and the desired, target, current and
 * non-streaming figures repeat that sum.
 */
namespace Kelmo.Engine;

/// <content>Every texture is in memory with all its levels, so nothing streams: settings are kept, figures are whole.</content>
public abstract partial class Texture
{
    public static int GlobalMipLimit { get; set; }

    public static bool ForceLoadAllMips { get; set; }

    public static bool DiscardUnusedMips { get; set; }

    /// <summary>Bytes in graphics memory.</summary>
    public static ulong TotalMemory
    {
        get
        {
            var sum = 0L;
            // Goes through all textures at each read, as do the properties that pass this sum on;
            // a texture without a handle in graphics memory adds 0.
            foreach (var texture in Runtime.Current.Objects.All<Texture>())
                sum += texture.MemorySize;
            return (ulong)sum;
        }
    }

    public static ulong DesiredMemory => TotalMemory;

    public static ulong TargetMemory => TotalMemory;

    public static ulong CurrentMemory => TotalMemory;

    public static ulong NonStreamingMemory => TotalMemory;

    public static ulong MipUploads => 0;

    public static ulong StreamingRenderers => 0;

    public static ulong StreamingTextures => 0;

    public static ulong NonStreamingTextures => (ulong)Runtime.Current.Objects.All<Texture>().Count;

    public static ulong PendingLoads => 0;

    public static ulong LoadingTextures => 0;

    public static void SetStreamingDebugValues()
    {
    }
}
