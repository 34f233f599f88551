namespace Kelmo;

/// <summary>Tests of endurance take seconds, or with ./test --long the time that they really need.</summary>
static class Endurance
{
    static readonly bool isLong = Environment.GetEnvironmentVariable("KELMO_LONG") != null;

    public static T Choose<T>(T usual, T whenLong) => isLong ? whenLong : usual;
}
