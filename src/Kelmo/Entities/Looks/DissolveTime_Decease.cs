namespace Kelmo;

/// <summary>Lets a model dissolve within one and a third seconds.</summary>
public sealed class DissolveTime_Decease : DissolveTime
{
    protected override float Start => 0;

    protected override float Change => 0.75f;
}
