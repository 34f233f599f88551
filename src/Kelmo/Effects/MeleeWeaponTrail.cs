using Kelmo.Engine;

namespace Kelmo;

/// <summary>Marks objects; it does nothing.</summary>
public sealed class MeleeWeaponTrail : ScriptComponent;
