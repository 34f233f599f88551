namespace Kelmo;

/// <summary>
/// What fails again and again, as in every frame, is logged once, and how often it was when it changes or ends. Main thread
/// only.
/// </summary>
sealed class RepeatedErrors
{
    readonly Dictionary<string, (string Reason, int Times)> failing = new(StringComparer.Ordinal);

    public static RepeatedErrors Current => ClientParts.Of<RepeatedErrors>();

    /// <param name="what">What has failed, as the subject of a sentence.</param>
    public void Add(string what, Exception exception)
    {
        if (failing.TryGetValue(what, out var last) && last.Reason == exception.Message)
        {
            failing[what] = last with { Times = last.Times + 1 };
            return;
        }

        End(what);
        failing[what] = (exception.Message, 1);
        ClientLog.Error("{0} failed: {1}", what, exception);
    }

    /// <summary>It goes well again.</summary>
    public void End(string what)
    {
        if (failing.Count > 0 && failing.Remove(what, out var last) && last.Times > 1)
            ClientLog.TellAuthor("{0} failed {1} times like this: {2}", what, last.Times, last.Reason);
    }

    public void EndAll()
    {
        foreach (var what in failing.Keys.ToList())
            End(what);
    }
}
