using System.Runtime.InteropServices;

namespace Kelmo.Desktop;

/// <summary>Starts the program anew in the same process, so that whoever has started it keeps it.</summary>
internal static partial class Restart
{
    /// <summary>Comes back only when it fails.</summary>
    public static int Now()
    {
        var program = Environment.ProcessPath!;
        var arguments = Environment.GetCommandLineArgs();

        // Whoever the first start has waited for is there.
        if (Array.IndexOf(arguments, CommandLine.AfterOption) is >= 0 and var after)
            arguments = [.. arguments[..after], .. arguments[(after + 2)..]];
        string?[] words = Path.GetFileNameWithoutExtension(program) == "dotnet"
            ? [program, .. arguments, null]
            : [program, .. arguments[1..], null];
        Execute(program, words);
        throw new IOException($"The program cannot start again: {Marshal.GetLastPInvokeErrorMessage()}");
    }

    [LibraryImport("libc", EntryPoint = "execv", SetLastError = true, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Execute(string path, string?[] arguments);
}
