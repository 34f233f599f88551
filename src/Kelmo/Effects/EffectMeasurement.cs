using System.Collections;
using System.Diagnostics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Finds out how long copies of effects take to make, and sends that to a server.</summary>
sealed class EffectMeasurement
{
    const int Copies = 10;

    readonly Queue<string> effects = [];
    string server = "";
    bool isRunning;

    /// <summary>What is asked for while others are measured joins their report, which then goes to the new server.</summary>
    public void Start(IEnumerable<string> names, string url)
    {
        foreach (var name in names)
            effects.Enqueue(name);
        server = url;
        if (!isRunning && effects.Count > 0)
            ClientRoutines.Start(Run());
    }

    IEnumerator Run()
    {
        isRunning = true;
        while (effects.TryDequeue(out var name))
            yield return EffectManager.Current.Inspect(name, node => Measure(name, node));
        isRunning = false;
        CollectEffectDataManager.Current.UploadReport(server);
        ClientLog.Info("All effects are measured.");
    }

    /// <summary>An effect that cannot be loaded is left out.</summary>
    static void Measure(string effect, SceneObject? node)
    {
        if (node == null)
            return;
        node.SetActive(true);
        for (var i = 0; i < Copies; i++)
        {
            var start = Stopwatch.GetTimestamp();
            var copy = EngineObject.Copy(node);
            CollectEffectDataManager.AddSample(effect, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            EngineObject.DestroyNow(copy);
        }
    }
}
