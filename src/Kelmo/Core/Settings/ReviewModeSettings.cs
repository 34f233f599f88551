namespace Kelmo;

/// <summary>
/// Whether this is a client for the reviewers of a shop. This build never is; the method that package or server name is kept.
/// </summary>
public static class ReviewModeSettings
{
    internal static readonly Setting<int> Configured = new("ReviewMethod", (int)ReviewMethod.NoAudit);

    static readonly ClientValue<ReviewMethod> method = new(ReviewMethod.NotSure);

    public static ReviewMethod ReviewMethod
    {
        get => method.Value;
        set => method.Value = value;
    }

    public static bool IsInReview => false;
}
