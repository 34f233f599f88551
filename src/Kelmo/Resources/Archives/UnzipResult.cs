namespace Kelmo;

/// <summary>How the unpacking of some archives ended.</summary>
public enum UnzipResult
{
    Waiting = 0,
    Success = 1,
    UnzipError = 2,
    ResMd5Error = 3,
    ResWriteError = 4,
    UserCancel = 5,
}
