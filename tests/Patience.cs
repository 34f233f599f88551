namespace Kelmo;

/// <summary>How long tests wait for what shall happen. On a busy machine all of it comes, but late.</summary>
static class Patience
{
    public static readonly TimeSpan Limit = TimeSpan.FromMinutes(5);
}
