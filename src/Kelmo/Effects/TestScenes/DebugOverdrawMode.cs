/*
 * Swaps the camera's shader and turns off fog over a black background while shown, then puts the
 * saved settings back; enabling, disabling and Toggle go through Show and Hide, which IsShown
 * keeps in pairs.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Shows how often each point of its camera's picture is drawn: the brighter, the more often.</summary>
public sealed class DebugOverdrawMode : ScriptComponent
{
    /// <summary>In the place of the usual one.</summary>
    public Shader? m_OverdrawShader;

    Camera? camera;
    (bool Fog, ClearMode Clears, Colour Background) before;

    public bool IsShown { get; private set; }

    public void Toggle()
    {
        if (IsShown)
            Hide();
        else
            Show();
    }

    protected override void OnEnabled() => Show();

    protected override void OnDisabled() => Hide();

    void Show()
    {
        camera = SceneObject.FindComponent<Camera>();
        if (IsShown || camera == null)
            return;
        IsShown = true;
        // Saved before the next line overwrites them. Without the IsShown check above, a second
        // Show would save the black background as the usual one, and Hide would restore that.
        before = (RenderSettings.Fog, camera.ClearMode, camera.BackgroundColour);
        (RenderSettings.Fog, camera.ClearMode, camera.BackgroundColour) = (false, ClearMode.Colour, Colour.Black);
        camera.SetReplacementShader(m_OverdrawShader.OrNull() ?? ScreenShaders.Find("Overdraw"), "");
    }

    void Hide()
    {
        if (!IsShown || camera == null)
            return;
        IsShown = false;
        (RenderSettings.Fog, camera.ClearMode, camera.BackgroundColour) = before;
        camera.RemoveReplacementShader();
    }
}
