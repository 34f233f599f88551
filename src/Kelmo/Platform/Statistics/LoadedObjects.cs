/*
 * Writes statistics about a fixed array of engine objects to the log: counts of components and
 * assets, memory by kind, textures by size, and objects by type and name. Find fills the array
 * once, and every table reads that same array, so the tables of one instance agree on what was
 * loaded. The instance refers to all these objects and keeps their managed side alive as long as
 * it is held.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Every object that was loaded at one moment, and the tables that reports make of them.</summary>
sealed class LoadedObjects(EngineObject[] all)
{
    /// <summary>
    /// Limits the rows of LogObjects only; the total below them still covers everything.
    /// </summary>
    const int MostTypes = 49;
    /// <summary>
    /// 21 &lt;&lt; 10 is 21504 bytes, or 21 KB. A texture of exactly this size is still listed.
    /// </summary>
    const long SmallestListedTexture = 21 << 10;

    public static LoadedObjects Find() =>
        new(Array.ConvertAll(Resources.FindAll(typeof(EngineObject)), static found => (EngineObject)found));

    /// <summary>Components by type, and the assets that scenes consist of.</summary>
    public void LogComponents()
    {
        // Components count under their exact type, whereas the asset rows below use type tests and
        // so include derived types. Those five rows are added even when zero, and they count among
        // the kinds.
        var counts = all.OfType<Component>().CountBy(static component => component.GetType().FullName!).ToList();
        counts.Add(new("Scene objects", all.Count(static target => target is SceneObject)));
        counts.Add(new("Materials", all.Count(static target => target is Material)));
        counts.Add(new("Meshes", all.Count(static target => target is Mesh)));
        counts.Add(new("Textures", all.Count(static target => target is Texture)));
        counts.Add(new("Shaders", all.Count(static target => target is Shader)));
        ClientLog.StatLog("Components: {0} kinds, {1} in all", counts.Count, counts.Sum(static entry => entry.Value));
        foreach (var (name, count) in counts)
            ClientLog.StatLog("  {0}: {1}", name, count);
    }

    public void LogMemory(long luaBytes)
    {
        // No collection is forced, so garbage not yet collected is included. The committed size
        // dates from the last collection and can be below this figure, which is why the free part
        // is held at zero or more.
        var heap = GC.GetTotalMemory(forceFullCollection: false);
        (string Name, long Bytes)[] amounts =
        [
            ("Fonts", SizeOf<Font>()), ("Textures", SizeOf<Texture>()), ("Lua", luaBytes), ("Meshes", SizeOf<Mesh>()),
            ("Materials", SizeOf<Material>()), ("Particle systems", SizeOf<ParticleSystem>()),
            ("Shaders", SizeOf<Shader>()), ("Animations", SizeOf<AnimationClip>()), ("Sounds", SizeOf<AudioClip>()),
            ("Managed heap", heap), ("Managed heap, free", Math.Max(GC.GetGCMemoryInfo().TotalCommittedBytes - heap, 0)),
        ];
        // At least 1, because the shares below divide by it. They are whole percents, rounded
        // down: 3 MB of 200 MB shows as 1 %.
        var process = Math.Max(Environment.WorkingSet, 1);
        ClientLog.StatLog(
            "Memory: {0} KB; open script packs: {1}", process >> 10, ScriptFileSystem.Current.OpenPackCount);
        foreach (var (name, bytes) in amounts)
            ClientLog.StatLog("  {0}: {1} KB, {2} %", name, bytes >> 10, bytes * 100 / process);
    }

    /// <summary>The largest first; small ones only count.</summary>
    public void LogTextures()
    {
        ClientLog.StatLog("Textures:");
        var sum = 0L;
        foreach (var (texture, size) in all.OfType<Texture>()
            .Select(static texture => (Texture: texture, Size: ObjectMemory.SizeOf(texture)))
            .OrderByDescending(static entry => entry.Size))
        {
            // Added before the size test, so that textures too small for a row are still in the
            // total.
            sum += size;
            if (size >= SmallestListedTexture)
                ClientLog.StatLog(
                    "  {0}: {1} KB, {2}", texture.Name, size >> 10,
                    texture is Texture2D flat ? flat.Format : texture.GetType().Name);
        }

        // The float divisor keeps the fraction: 1572864 bytes give 1.5 MB.
        ClientLog.StatLog("Textures in all: {0:F1} MB", sum / 1024f / 1024);
    }

    /// <summary>By type, and those that do something also by the name of their object.</summary>
    public void LogObjects()
    {
        // A switchable component is counted twice, under its type and under its name in quotes,
        // which tell the two sorts of row apart. The rows therefore do not add up to the total,
        // which comes from the array.
        var counts = all.CountBy(static target => target.GetType().FullName!)
            .Concat(all.OfType<SwitchableComponent>().CountBy(static part => $"\"{part.Name}\""))
            .OrderByDescending(static entry => entry.Value);
        ClientLog.StatLog("Objects:");
        foreach (var (name, count) in counts.Take(MostTypes))
            ClientLog.StatLog("  {0}: {1}", name, count);
        ClientLog.StatLog("Objects in all: {0}", all.Length);
    }

    /// <summary>
    /// Goes through the whole array on each call and includes derived types; zero when there are
    /// none.
    /// </summary>
    long SizeOf<T>() where T : EngineObject => all.OfType<T>().Sum(static target => ObjectMemory.SizeOf(target));
}
