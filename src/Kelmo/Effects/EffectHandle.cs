namespace Kelmo;

/// <summary>What scripts do to an effect, wherever it plays. Without one nothing happens.</summary>
public abstract class EffectHandle
{
    private protected EffectObject? effect;

    public void SetSpeed(float speed) => effect?.SetSpeed(speed);

    public void SetEmission(bool on) => effect?.SetEmission(on);

    public void SetLayer(int layer) => effect?.SetLayer(layer);

    public void Pause() => effect?.Pause();

    public void Resume() => effect?.Resume();

    public void SetMarkedChildrenActive(bool on) => effect?.SetMarkedChildrenActive(on);

    /// <summary>Distorts the picture around the parts with that name.</summary>
    public void StartMaskedDistortion(
        string? childName, float timeFactor, float strength, float delay, float duration, bool usesAlpha, string? noiseTexture,
        float maskDivisor, float screenDivisor) => effect?.StartMaskedDistortion(
            childName, new(timeFactor, strength, delay, duration, usesAlpha, noiseTexture, maskDivisor, screenDivisor));
}
