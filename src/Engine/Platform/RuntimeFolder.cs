using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// Graphics libraries complain on the console when the system gives the user no folder for run-time files. This one is
/// private and goes with the process.
/// </summary>
internal static partial class RuntimeFolder
{
    const string Variable = "XDG_RUNTIME_DIR";

    /// <summary>Before any native library asks.</summary>
    public static void Provide()
    {
        if (!OperatingSystem.IsLinux() || Directory.Exists(Environment.GetEnvironmentVariable(Variable)))
            return;
        var folder = Directory.CreateTempSubdirectory("kelmo-run-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        Environment.SetEnvironmentVariable(Variable, folder);

        // Native code does not see what the line above sets.
        SetNative(Variable, folder, 1);
    }

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetNative(string name, string value, int overwrite);
}
