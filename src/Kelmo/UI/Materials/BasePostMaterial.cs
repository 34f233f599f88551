using Kelmo.Engine;

namespace Kelmo;

/// <summary>Base of everything that shows its object through a material of its own.</summary>
public class BasePostMaterial : ScriptComponent;
