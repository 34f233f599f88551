namespace Kelmo;

/// <summary>How long tests wait for what shall happen. On a busy machine all of it comes, but late.</summary>
static class Patience
{
    public static readonly TimeSpan Limit = TimeSpan.FromMinutes(5);

    /// <summary>For whole programs, which work for a minute.</summary>
    public static readonly TimeSpan WithPrograms = TimeSpan.FromMinutes(30);
}
