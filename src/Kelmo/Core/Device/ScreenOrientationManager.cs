/*
 * Allows only the two landscape rotations at construction, then polls the window size from a
 * routine and compares it with the remembered state. A change is remembered first, then passed to
 * the adapters and after them to the listeners. Adapters also hear the current state when they are
 * added; listeners hear changes only.
 */
using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Keeps the screen in landscape, and tells layouts when the window is nevertheless taller than wide, as one on a desktop
/// may be.
/// </summary>
public class ScreenOrientationManager : Singleton<ScreenOrientationManager>
{
    readonly List<OrientationAdaptBehaviour> adapters = [];
    Action<bool>? listeners;
    Routine? polling;
    bool isPortrait;

    public ScreenOrientationManager()
    {
        ApplyLandscapeRotation();
        // Set before polling starts, so that the first check compares with the real window and not
        // with the default of false.
        isPortrait = IsPortraitResolution();
        Polling = true;
    }

    /// <summary>Looks at the window in every frame.</summary>
    public bool Polling
    {
        get => polling != null;
        set
        {
            // Setting the same value again must not start a second routine.
            if (value == Polling)
                return;
            if (polling != null)
                ClientRoutines.Stop(polling);
            polling = value ? ClientRoutines.Start(Poll()) : null;
        }
    }

    /// <summary>
    /// A square window counts as landscape: 1080 x 1920 is portrait, 1080 x 1080 is not.
    /// </summary>
    public static bool IsPortraitResolution() => Screen.Width < Screen.Height;

    public static void ApplyLandscapeRotation()
    {
        Screen.Orientation = ScreenOrientation.Auto;
        (Screen.AutoLandscapeLeft, Screen.AutoLandscapeRight) = (true, true);
        (Screen.AutoPortrait, Screen.AutoPortraitUpsideDown) = (false, false);
        ClientLog.Info("The screen stays in landscape: device {0}, screen {1}", Input.Orientation, Screen.Orientation);
    }

    /// <summary>Tells it at once how things are.</summary>
    public void AddAdapter(OrientationAdaptBehaviour adapter)
    {
        if (adapters.Contains(adapter))
            return;
        adapters.Add(adapter);
        adapter.OnOrientationChanged(isPortrait);
    }

    public void RemoveAdapter(OrientationAdaptBehaviour adapter) => adapters.Remove(adapter);

    public void AddListener(Action<bool> listener) => listeners += listener;

    public void RemoveListener(Action<bool> listener) => listeners -= listener;

    public void CheckOrientation()
    {
        if (IsPortraitResolution() == isPortrait)
            return;
        // Flipped before anyone is told, so an adapter added during the calls below receives the
        // new state.
        isPortrait = !isPortrait;
        ClientLog.Info("The screen is {0} x {1}: {2}", Screen.Width, Screen.Height, isPortrait ? "portrait" : "landscape");
        // Loops over a copy, since an adapter's reaction may add or remove adapters, which would
        // break a loop over the list itself.
        foreach (var adapter in adapters.ToArray())
            adapter.OnOrientationChanged(isPortrait);
        listeners?.Invoke(isPortrait);
    }

    IEnumerator Poll()
    {
        while (true)
        {
            CheckOrientation();
            yield return null;
        }
    }
}
