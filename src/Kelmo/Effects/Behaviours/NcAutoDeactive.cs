namespace Kelmo;

/// <summary>The object is only switched off, wherever it is.</summary>
public sealed class NcAutoDeactive : EffectEnd
{
    private protected override void Finish() => SwitchObjectOff();
}
