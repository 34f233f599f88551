using Kelmo.Lua;

namespace Kelmo;

/// <summary>How the manager is to make an instance.</summary>
readonly record struct EffectOptions(
    EffectLoadScope Scope, EffectHideLevel HideLevel, bool IgnoresBudget, LuaFunctionRef? OnStart, DownloadPriority Priority)
{
    /// <summary>Shown however many there are.</summary>
    public bool IsExempt => IgnoresBudget || Scope == EffectLoadScope.UI;
}
