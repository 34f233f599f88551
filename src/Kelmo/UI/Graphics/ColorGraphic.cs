using Kelmo.Engine;

namespace UILib;

/// <summary>A picture that is white without a sprite: for plain areas of colour.</summary>
public class ColorGraphic : Kelmo.Engine.Image;
