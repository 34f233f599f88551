namespace Kelmo.Engine;

/// <summary>What a layer plays, and how far it is.</summary>
public readonly struct StateInfo
{
    internal StateInfo(ControllerLayer layer, in PlayingState playing, bool isLooping)
    {
        var state = playing.State!;
        Hash = state.Hash;
        FullPathHash = layer.PathHash(state);
        Length = state.Length;
        Speed = state.Speed;
        NormalisedTime = (float)playing.Time;
        IsLooping = isLooping;
    }

    /// <summary>Of the state's name; 0 when there is no state.</summary>
    public int Hash { get; }

    public int FullPathHash { get; }

    /// <summary>Seconds.</summary>
    public float Length { get; }

    public float Speed { get; }

    /// <summary>1 is the end of the first round. Goes on growing, also when the state holds its end.</summary>
    public float NormalisedTime { get; }

    public bool IsLooping { get; }

    public bool IsName(string name) => Animator.HashOf(name) is var hash && (hash == Hash || hash == FullPathHash);
}
