namespace Kelmo;

/// <summary>The step that led to a cell.</summary>
internal enum PathDirection : byte
{
    DIR_S = 0,
    Dir_LU = 1,
    Dir_U = 2,
    Dir_RU = 3,
    Dir_L = 4,
    Dir_RESERVED = 5,
    Dir_R = 6,
    Dir_LD = 7,
    Dir_D = 8,
    Dir_RD = 9,
    Dir_Count = 10,

    /// <summary>The start was not reached by a step.</summary>
    None = 15,
}
