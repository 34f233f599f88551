namespace Kelmo.Engine;

/// <summary>Part of the template format.</summary>
[Flags]
internal enum ObjectFlags : byte
{
    None = 0,
    Inactive = 1,
    Static = 2,
}
