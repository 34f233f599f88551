using Kelmo.Engine;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaObjectTranslator
{
    static bool isTracking;
    static Dictionary<int, string?> texts = [];
    static Dictionary<int, string> pushSites = [];

    int dumpNumber;

    /// <summary>Where dumps are written.</summary>
    public string DumpFolder { get; set; } = "";

    /// <summary>From now on remembers of every object what it was and which script line received it first.</summary>
    public static void ResetObjectTracking()
    {
        texts = [];
        pushSites = [];
        isTracking = true;
    }

    /// <summary>Lists the objects that scripts hold although the engine has destroyed them.</summary>
    public void DumpObjects()
    {
        if (!isTracking)
            return;
        CollectFirst("Listing the destroyed objects that scripts hold");
        Write("objects", (slot, target) => target is EngineObject engineObject && engineObject == null
            ? $"Object {slot}: {texts[slot]}, handed over at {pushSites[slot]}"
            : null);
    }

    /// <summary>Lists every object that scripts hold.</summary>
    public void DumpObjectCounts()
    {
        if (!isTracking)
            return;
        CollectFirst($"Scripts hold {slots.Count} objects in {count} places");
        Write("counts", (slot, target) => $"{slot}: {target}, was {texts[slot]}, at {pushSites[slot].ReplaceLineEndings("|")}");
    }

    /// <summary>How many objects of each type scripts hold.</summary>
    public IEnumerable<KeyValuePair<Type, int>> CountTypes() =>
        objects.Take(count).OfType<object>().CountBy(static target => target.GetType());

    void Track(int slot, object target)
    {
        if (!isTracking)
            return;
        texts[slot] = target.ToString();
        pushSites[slot] = LuaStackOps.Traceback(state.Running);
    }

    void CollectFirst(string message)
    {
        state.Warning?.Invoke(message);
        state.DoString("Host.BeforeObjectDump()");
        ReleaseCollected();
    }

    void Write(string kind, Func<int, object, string?> describe)
    {
        var lines = new List<string>();
        for (var slot = 0; slot < count; slot++)
        {
            if (objects[slot] is { } target && texts.ContainsKey(slot) && describe(slot, target) is { } line)
                lines.Add(line);
        }

        File.WriteAllLines(Path.Combine(DumpFolder, $"lua-{kind}-{dumpNumber++}.txt"), lines);
    }
}
