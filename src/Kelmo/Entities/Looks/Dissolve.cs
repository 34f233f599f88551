using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Lets an entity crumble away, or grow together, in other materials, which it keeps.</summary>
sealed class Dissolve : PassingLook
{
    /// <summary>Its materials. They end when scripts take them off.</summary>
    readonly List<Material> worn = [];

    float amount;
    float step;
    float end;

    /// <param name="newStep">With each frame.</param>
    public void Start(float newStep, float from, float to, Vector4 edge, string? material, LuaFunctionRef? onEnd)
    {
        (amount, step, end) = (from, newStep, to);
        if (string.IsNullOrEmpty(material) || BundleAssetHelper.LoadMaterial(material) is not { } source)
        {
            Entity.Warn($"it cannot dissolve in {material}");
            Stop();
            onEnd?.Dispose();
            return;
        }

        Begin(onEnd);
        worn.Clear();
        foreach (var look in Looks.Whole)
            if (!look.Fades)
                worn.AddRange(look.Wear(source));
        foreach (var own in worn)
            own.SetVector(ShaderRegistry.DissolveVectorId, edge);
        Show(from);
    }

    protected override bool GoOn()
    {
        amount += step;
        var goesOn = step > 0 ? amount <= end : step < 0 && amount >= end;
        Show(goesOn ? amount : end);
        return goesOn;
    }

    /// <summary>Who was made whole again meanwhile stays so, and his shadow with him.</summary>
    void Show(float value)
    {
        worn.RemoveAll(static material => material == null);
        if (worn.Count == 0)
            return;
        foreach (var material in worn)
            material.SetFloat(ShaderRegistry.DissolveAmountId, value);
        foreach (var look in Looks.Whole)
            if (look.Fades)
                look.SetAlpha(1);
        Looks.SpreadAlpha(Math.Clamp(1 - value, 0, 1));
    }
}
