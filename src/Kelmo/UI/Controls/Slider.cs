/*
 * Listens to its own ValueChanged event between OnEnabled and OnDisabled and passes each new value
 * to the script function in OnValueChangeCallback. The slider owns that reference and disposes it
 * in OnEnded.
 */
using Kelmo;
using Kelmo.Lua;

namespace UILib;

/// <summary>A slider that hands its new values to a script.</summary>
public class Slider : Kelmo.Engine.Slider
{
    public LuaFunctionRef? OnValueChangeCallback;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ValueChanged?.AddListener(OnSliderValueChanged);
    }

    protected override void OnDisabled()
    {
        ValueChanged?.RemoveListener(OnSliderValueChanged);
        base.OnDisabled();
    }

    protected override void OnEnded() => OnValueChangeCallback?.Dispose();

    void OnSliderValueChanged(float value) => OnValueChangeCallback.Run(value);
}
