using Kelmo.Engine;

namespace UILib;

/// <summary>Marks an object that content treats as a template of its own. It does nothing.</summary>
public class UIPrefab : ScriptComponent;
