namespace Kelmo.Engine;

/// <summary>The one recording that can run at a time.</summary>
internal sealed class MicrophoneSystem
{
    readonly float[] incoming = new float[4096];
    IRecording? recording;
    AudioClip? clip;
    bool isLooping;

    /// <summary>A sound file that stands in for every microphone.</summary>
    public string? File { get; set; }

    /// <summary>Samples recorded so far, or the place in a clip that is filled again and again.</summary>
    public int Position { get; private set; }

    public bool IsRecording => recording != null;

    public string[] Names => File == null ? RecordingDevice.Names() : [Path.GetFileName(File)];

    public AudioClip? Start(string? device, bool loop, int seconds, int frequency)
    {
        Stop();
        var wanted = AudioClip.Create("Microphone", checked(seconds * frequency), 1, frequency);
        recording = File == null
            ? RecordingDevice.Open(device, frequency)
            : new FileRecording(SoundFile.Read(System.IO.File.ReadAllBytes(File)), frequency);
        if (recording == null)
            return null;
        (isLooping, Position) = (loop, 0);
        return clip = wanted;
    }

    /// <summary>Keeps the position for who asks afterwards.</summary>
    public void Stop()
    {
        recording?.Dispose();
        (recording, clip) = (null, null);
    }

    public void Update(float frameTime)
    {
        if (clip == null)
            Stop();
        while (recording != null && clip != null)
        {
            var room = clip.Samples - Position;
            if (room == 0 && isLooping)
                (Position, room) = (0, clip.Samples);
            var count = recording.Read(incoming.AsSpan(0, Math.Min(room, incoming.Length)), frameTime);
            for (var i = 0; i < count; i++)
                clip.Store[Position + i] = incoming[i];
            Position += count;
            frameTime = 0;

            // A full clip keeps its position at the end.
            if (Position == clip.Samples && !isLooping)
                Stop();
            if (count < incoming.Length)
                return;
        }
    }
}
