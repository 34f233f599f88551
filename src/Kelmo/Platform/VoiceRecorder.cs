/*
 * Writes a log line when the host ends a recording or changes its volume, and nothing else.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Records voice messages.</summary>
public class VoiceRecorder : Singleton<VoiceRecorder>
{
    internal static void OnRecordFinish() => EngineLog.Write("The host has finished a recording.");

    internal static void OnVolumeChanged() => EngineLog.Write("The host's recording volume has changed.");
}
