using System.Runtime.InteropServices;

namespace Kelmo.Lua;

/// <summary>
/// The short way to a number: compiled script code calls it like a C function and stays compiled. The machine's state is
/// not in order meanwhile, so whatever needs a script, or fails, answers NaN and is asked again through its getter.
/// </summary>
static unsafe class LuaNumberReader
{
    [ThreadStatic] static bool isReading;

    internal static nint Address => (nint)(delegate* unmanaged<nint, LuaBox*, double>)&Read;

    internal static void RefuseScripts()
    {
        if (isReading)
            throw new InvalidOperationException("a variable that is being read cannot call scripts");
    }

    [UnmanagedCallersOnly]
    static double Read(nint reader, LuaBox* box)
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
}
