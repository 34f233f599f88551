namespace Kelmo;

/// <summary>What the statistics say about effects.</summary>
public static class EffectStatistics
{
    public static void DumpEffectStatistics(this StatHelper helper)
    {
        ClientLog.Info("Effects:");
        EffectManager.Current.DumpStats();
    }
}
