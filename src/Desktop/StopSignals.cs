using System.Runtime.InteropServices;
using Kelmo.Engine;

namespace Kelmo.Desktop;

/// <summary>
/// Ctrl-C and a polite kill end the game as its own exit does. The second one ends the program, whatever it does.
/// </summary>
internal sealed class StopSignals : IDisposable
{
    readonly PosixSignalRegistration[] registrations;

    public StopSignals() => registrations =
    [
        PosixSignalRegistration.Create(PosixSignal.SIGINT, signal => Take(signal, 130)),
        PosixSignalRegistration.Create(PosixSignal.SIGTERM, signal => Take(signal, 143)),
        PosixSignalRegistration.Create(PosixSignal.SIGHUP, signal => Take(signal, 129)),
    ];

    /// <summary>Tells a shell which signal it was; null when there was none.</summary>
    public int? ExitCode { get; private set; }

    public void Dispose() => Array.ForEach(registrations, static registration => registration.Dispose());

    void Take(PosixSignalContext signal, int code)
    {
        signal.Cancel = ExitCode == null;
        ExitCode = code;
        Application.Unload();
    }
}
