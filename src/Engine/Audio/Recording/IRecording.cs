namespace Kelmo.Engine;

/// <summary>Where recorded samples come from.</summary>
internal interface IRecording : IDisposable
{
    /// <summary>What has come in since the last call, as far as there is room. Answers how many samples.</summary>
    int Read(Span<float> into, float frameTime);
}
