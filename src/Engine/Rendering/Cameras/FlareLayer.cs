namespace Kelmo.Engine;

/// <summary>Marks cameras that would show flares of the sun. There are none.</summary>
public class FlareLayer : SwitchableComponent;
