namespace Kelmo;

/// <summary>For scripts: which resources they want to have checked.</summary>
public enum ResourceCheckType
{
    None = 1,
    CheckUI,
    CheckAll,
}
