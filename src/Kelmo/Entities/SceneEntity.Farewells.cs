using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

// Ways to come and go. Functions hear of the end once, unless something else comes before it. They need a skinned model.
public partial class SceneEntity
{
    public void StartFadeOut(float beginAlpha, float endAlpha, float duration, LuaFunctionRef? onDone)
    {
        if (HasSkinFor(onDone))
            Use<FadeOut>().Start(beginAlpha, endAlpha, duration, onDone);
    }

    /// <summary>Fades it away in waves. It is whole again when the function is called.</summary>
    /// <param name="valueA">How far waves push the body, in metres.</param>
    /// <param name="valueB">Waves on a metre of the body.</param>
    public void StartWaveFade(float valueA, float valueB, float duration, LuaFunctionRef? onDone)
    {
        if (HasSkinFor(onDone))
            Use<WaveFade>().Start(valueA, valueB, duration, onDone);
    }

    /// <summary>Lets it crumble in the material of a bundle, from 0, whole, to 1, gone. It keeps that material.</summary>
    /// <param name="step">With each frame; below 0 it grows together.</param>
    /// <param name="edge">Width and colour of what burns.</param>
    public void StartDissolve(
        float step, float from, float to, Vector4 edge, string? materialName, LuaFunctionRef? onDone)
    {
        if (HasSkinFor(onDone))
            Use<Dissolve>().Start(step, from, to, edge, materialName, onDone);
    }

    /// <summary>A function that would never be called is released.</summary>
    bool HasSkinFor(LuaFunctionRef? function)
    {
        if (NeedsSkin() != null)
            return true;
        function?.Dispose();
        return false;
    }
}
