namespace Kelmo;

/// <summary>
/// Whether this is a client for the reviewers of a shop. This build never is; the configured method is kept.
/// </summary>
public static class ReviewModeSettings
{
    public static ReviewMethod ReviewMethod { get; set; } = ReviewMethod.NotSure;

    public static bool IsInReview => false;
}
