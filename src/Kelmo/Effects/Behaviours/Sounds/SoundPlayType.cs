namespace Kelmo;

/// <summary>What happens to a sound that is heard already when an effect wants it too.</summary>
public enum SoundPlayType
{
    /// <summary>It begins anew.</summary>
    StopAndPlay = 0,

    /// <summary>It goes on, and no other is heard.</summary>
    UniquePlay = 1,

    /// <summary>Both are heard.</summary>
    MultiPlay = 2,
}
