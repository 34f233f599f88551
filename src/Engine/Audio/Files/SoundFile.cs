namespace Kelmo.Engine;

/// <summary>
/// Sound files as a game brings and downloads them: wave, and Ogg Vorbis, which is decoded when it is needed.
/// </summary>
internal static class SoundFile
{
    public static AudioClip Read(byte[] bytes) => new(bytes.AsSpan() switch
    {
        [(byte)'R', (byte)'I', (byte)'F', (byte)'F', ..] => WaveFile.Read(bytes),
        [(byte)'O', (byte)'g', (byte)'g', (byte)'S', ..] => VorbisFile.Read(bytes),
        _ => throw new AssetFormatException("this is neither a wave file nor an Ogg file"),
    });
}
