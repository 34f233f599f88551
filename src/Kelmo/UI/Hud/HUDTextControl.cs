using Kelmo.Engine;

namespace Kelmo;

/// <summary>Keeps all HUD texts going. Scripts put one on an object that stays.</summary>
public class HUDTextControl : ScriptComponent
{
    protected override void OnLate() => HUDText.UpdateAll();
}
