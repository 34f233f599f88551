namespace Kelmo.Engine;

/// <summary>Records into a clip. Device names may be empty: then the one that the system prefers is meant.</summary>
public static class Microphone
{
    const int LongestRecording = 3600;

    /// <summary>Empty without a microphone.</summary>
    public static string[] Devices => System.Names;

    static MicrophoneSystem System => Runtime.Current.Audio.Microphone;

    /// <summary>Null when the device cannot be opened. Only one recording runs at a time.</summary>
    /// <param name="loop">Begins again at the clip's start when it is full; else the recording ends there.</param>
    public static AudioClip? Start(string? device, bool loop, int seconds, int frequency)
    {
        if (seconds is < 1 or > LongestRecording)
            throw new ArgumentOutOfRangeException(
                nameof(seconds), seconds, $"a recording lasts 1 to {LongestRecording} seconds");
        return System.Start(device, loop, seconds, frequency);
    }

    /// <summary>Samples recorded so far; the clip's full length once it is full.</summary>
    public static int GetPosition(string? device = null) => System.Position;

    public static bool IsRecording(string? device = null) => System.IsRecording;

    public static void End(string? device = null) => System.Stop();
}
