namespace Kelmo;

/// <summary>The object is gone afterwards.</summary>
public sealed class NcAutoDestruct : EffectEnd
{
    private protected override void Finish() => EndObject();
}
