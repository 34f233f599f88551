namespace Kelmo.Engine;

/// <summary>Sets the rectangle of its own object, before the object's groups place the children.</summary>
public interface ILayoutFitter : ILayoutController;
