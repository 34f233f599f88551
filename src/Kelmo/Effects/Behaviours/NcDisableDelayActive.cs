namespace Kelmo;

/// <summary>Does nothing; effects may hold one.</summary>
public sealed class NcDisableDelayActive : NcEffectBehaviour;
