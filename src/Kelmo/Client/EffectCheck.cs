using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A run of the client that checks the effects of its game and ends.</summary>
public static class EffectCheck
{
    /// <summary>In seconds and frames: a busy machine gets more time.</summary>
    const int LongestStart = 120, FramesOfLongestStart = LongestStart * 60;

    /// <summary>The program ends with an error when an effect is broken, or the game does not come up.</summary>
    public static void Begin(string folder) => ClientRoutines.Start(Run(folder));

    static IEnumerator Run(string folder)
    {
        while (!Client.Current.IsPlaying)
        {
            if (GameClock.RealTime > LongestStart && GameClock.FrameCount > FramesOfLongestStart)
            {
                EngineLog.Print("The game does not come up: no effect was checked.", LogKind.Error);
                Application.Quit(2);
                yield break;
            }

            yield return null;
        }

        var checker = new EffectAssetChecker();
        yield return checker.Run();
        foreach (var (effect, fault) in checker.Broken)
            EngineLog.Print($"The effect {effect} is broken: {fault}.", LogKind.Error);
        try
        {
            checker.WriteLists(folder);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Print($"The lists cannot be written: {exception.Message}", LogKind.Error);
            Application.Quit(2);
            yield break;
        }

        EngineLog.Print($"{checker.CheckedCount} effects checked, {checker.Broken.Count} broken; see {folder}", LogKind.Log);
        Application.Quit(checker.Broken.Count > 0 ? 1 : 0);
    }
}
