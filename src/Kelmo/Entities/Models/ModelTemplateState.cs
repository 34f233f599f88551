namespace Kelmo;

public enum ModelTemplateState
{
    /// <summary>The next entity of the model loads it.</summary>
    Empty,
    Loading,
    Ready,
}
