using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Lets an entity crumble away, or grow together, in other materials, which it keeps.</summary>
sealed class Dissolve : PassingLook
{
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
        foreach (var look in Looks.Whole)
        {
            look.Wear(source);
            foreach (var worn in look.TakeOwnMaterials())
                worn.SetVector(ShaderRegistry.DissolveVectorId, edge);
        }

        Show(from);
    }

    protected override bool GoOn()
    {
        amount += step;
        var goesOn = step > 0 ? amount <= end : step < 0 && amount >= end;
        Show(goesOn ? amount : end);
        return goesOn;
    }

    /// <summary>Not on shared materials, when scripts have taken these off.</summary>
    void Show(float value)
    {
        foreach (var look in Looks.Whole)
            look.SetOwn(ShaderRegistry.DissolveAmountId, value);
        Looks.SpreadAlpha(Math.Clamp(1 - value, 0, 1));
    }
}
