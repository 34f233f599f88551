namespace Kelmo.Engine;

/// <summary>Shines along the forward axis of its object. The brightest directional one is the sun of the scene.</summary>
public sealed class Light : SwitchableComponent
{
    [Stored]
    public LightKind Kind { get; set; }

    [Stored]
    public Colour Colour { get; set; } = Colour.White;

    [Stored]
    public float Intensity { get; set; } = 1;

    /// <summary>How far a lamp shines, in metres.</summary>
    [Stored]
    public float Range { get; set; } = 10;

    /// <summary>How dark the sun's shadows are, from 0 to 1; without any, nothing is spent on them.</summary>
    [Stored]
    public float ShadowStrength { get; set; }

    private protected override void OnActivated() => Runtime.Current.Rendering.Light.Lights.Add(this);

    private protected override void OnDeactivated() => Runtime.Current.Rendering.Light.Lights.Remove(this);
}
