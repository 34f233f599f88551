namespace Kelmo.Engine;

public enum MessageOptions
{
    /// <summary>A message that nobody takes is worth a warning.</summary>
    RequireReceiver = 0,
    DontRequireReceiver = 1,
}
