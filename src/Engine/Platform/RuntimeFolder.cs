using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// Graphics libraries complain on the console when the system gives the user no folder for run-time files. This one is
/// private, and stays for the next client.
/// </summary>
internal static partial class RuntimeFolder
{
    const string Variable = "XDG_RUNTIME_DIR";

    /// <summary>Before any native library asks.</summary>
    public static void Provide()
    {
        if (!OperatingSystem.IsLinux() || Directory.Exists(Environment.GetEnvironmentVariable(Variable)))
            return;
        var data = Environment.GetFolderPath(
            Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
        var folder = Path.Combine(data, "kelmo", "run");
        try
        {
            Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return;
        }

        Environment.SetEnvironmentVariable(Variable, folder);

        // Native code does not see what the line above sets.
        SetNative(Variable, folder, 1);
    }

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetNative(string name, string value, int overwrite);
}
