namespace Kelmo;

/// <summary>When a part of an effect brings forth others.</summary>
public enum AttachType
{
    /// <summary>While it is there.</summary>
    Active = 0,

    /// <summary>At its end; what comes then stays behind.</summary>
    Destroy = 1,
}
