using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Lua;

/// <summary>
/// The short way to numbers and vectors: compiled script code calls it like a C function and stays compiled. The
/// machine's state is not in order meanwhile, so whatever needs a script, or fails, answers NaN and is asked again
/// through its getter.
/// </summary>
static unsafe class LuaReader
{
    [ThreadStatic] static bool isReading;

    internal static nint Numbers => (nint)(delegate* unmanaged<nint, LuaBox*, double>)&ReadNumber;

    internal static nint Vectors => (nint)(delegate* unmanaged<nint, LuaBox*, Vector4*, double>)&ReadVector;

    internal static void RefuseScripts()
    {
        if (isReading)
            throw new InvalidOperationException("a variable that is being read cannot call scripts");
    }

    [UnmanagedCallersOnly]
    static double ReadNumber(nint reader, LuaBox* box)
    {
        if (box->Magic != LuaBox.Mark)
            return double.NaN;
        try
        {
            isReading = true;
            return ((delegate*<object?, double>)reader)(LuaObjectTranslator.At(box->State, box->Slot));
        }
        catch (Exception)
        {
            return double.NaN;
        }
        finally
        {
            isReading = false;
        }
    }

    [UnmanagedCallersOnly]
    static double ReadVector(nint reader, LuaBox* box, Vector4* numbers)
    {
        if (box->Magic != LuaBox.Mark)
            return double.NaN;
        try
        {
            isReading = true;
            *numbers = ((delegate*<object?, Vector4>)reader)(LuaObjectTranslator.At(box->State, box->Slot));
            return numbers->X;
        }
        catch (Exception)
        {
            return double.NaN;
        }
        finally
        {
            isReading = false;
        }
    }
}
