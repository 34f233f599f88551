namespace Kelmo;

/// <summary>What the version server thinks of the client itself.</summary>
public enum AppUpdateKind
{
    NO_UPDATE = 0,
    NEED_CONFIRM_UPDATE = 1,
    FORCE_UPDATE = 2,
}
