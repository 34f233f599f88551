namespace Kelmo;

/// <summary>This class's one object has names of its own.</summary>
static class StatHelperEntries
{
    public static int CreateInstance(nint L) => ComponentEntries<StatHelper>.Instance(L);

    public static int CurrentInstance(nint L) => ComponentEntries<StatHelper>.Instance(L);
}
