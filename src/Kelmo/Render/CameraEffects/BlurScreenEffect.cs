namespace Kelmo;

/// <summary>Everything a little out of focus, until it is switched off.</summary>
public sealed class BlurScreenEffect : ImageEffectBase;
