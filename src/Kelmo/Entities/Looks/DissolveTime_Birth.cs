namespace Kelmo;

/// <summary>Lets a model appear within two seconds.</summary>
public sealed class DissolveTime_Birth : DissolveTime
{
    protected override float Start => 1;

    protected override float Change => -0.5f;
}
