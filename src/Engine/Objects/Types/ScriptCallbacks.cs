namespace Kelmo.Engine;

/// <summary>
/// Callbacks that the engine looks up before it calls them. A member bears the name of its method in
/// <see cref="ScriptComponent"/>: that is how overrides are found.
/// </summary>
[Flags]
public enum ScriptCallbacks
{
    None = 0,
    OnFixed = 1 << 0,
    OnFrame = 1 << 1,
    OnLate = 1 << 2,
    OnPause = 1 << 3,
    OnFocus = 1 << 4,
    OnQuit = 1 << 5,
    OnBeforeRender = 1 << 6,
    OnAfterRender = 1 << 7,
    OnPicture = 1 << 8,
    OnVisible = 1 << 9,
    OnInvisible = 1 << 10,
    OnTriggerEnter = 1 << 11,
    OnTriggerStay = 1 << 12,
    OnTriggerExit = 1 << 13,
    OnPointerDrag = 1 << 14,
    OnGui = 1 << 15,
}
