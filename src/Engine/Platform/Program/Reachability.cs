namespace Kelmo.Engine;

/// <summary>How the internet is reached.</summary>
public enum Reachability
{
    None = 0,
    CarrierData = 1,
    LocalNetwork = 2,
}
