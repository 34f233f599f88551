using System.Runtime.ExceptionServices;

namespace Kelmo.Packer;

/// <summary>Has each planned file made, unless an earlier run has made it of the same things.</summary>
internal sealed class Workshop(
    SourceFolder folder, GameFile game, PackState state, OutputFolder output, MadeFiles made, VersionNumbers versions,
    TimeProvider clock)
{
    /// <summary>After so long people wonder whether anything happens.</summary>
    static readonly TimeSpan Silence = TimeSpan.FromSeconds(10);

    readonly Dictionary<string, PlannedFile> planned = new(StringComparer.Ordinal);
    readonly SortedDictionary<string, PackedFile> files = new(StringComparer.Ordinal);
    readonly HashSet<string> fresh = new(StringComparer.Ordinal);
    readonly Lazy<MemoryBudget> memory = new();
    int count;

    /// <summary>How many this run has made.</summary>
    public int Count => count;

    public IReadOnlyDictionary<string, PackedFile> Files => files;

    public List<SourceException> Mistakes { get; } = [];

    public IEnumerable<string> Warnings => files.Values.SelectMany(static file => file.Warnings);

    public void Run(IEnumerable<PlannedFile> plan)
    {
        var old = plan.Where(file => IsFirst(file) && !IsThere(file)).ToArray();
        try
        {
            Parallel.ForEach(old, Make);
        }
        catch (AggregateException exception)
        {
            // A disk that is full is so for all of them.
            ExceptionDispatchInfo.Throw(exception.InnerExceptions[0]);
        }
    }

    public bool IsPlanned(string path) => planned.ContainsKey(path);

    public bool HasNews => fresh.Count > 0;

    /// <summary>Not in the output yet.</summary>
    public bool IsNew(string path) => fresh.Contains(path);

    public void Deliver()
    {
        foreach (var (path, file) in files)
        {
            var isInPackage = game.IsInPackage(path);
            if (!IsNew(path))
            {
                output.Keep(path, isInPackage, file.IsServed);
                continue;
            }

            if (file.IsServed)
                output.ToServer(path, made.PlaceOf(file));
            if (isInPackage)
                output.ToPackage(path, File.ReadAllBytes(made.PlaceOf(file)), planned[path].IsText);
        }
    }

    bool IsFirst(PlannedFile file)
    {
        if (planned.TryAdd(file.Path, file))
            return true;
        var owners = planned[file.Path].Sources.Append(file.Sources[0]).Distinct();
        Mistakes.Add(new SourceException(
            string.Join(" and ", owners), 0, $"both want the bundle {BundlePlan.NameOf(file.Path) ?? file.Path}"));
        return false;
    }

    bool IsThere(PlannedFile file)
    {
        if (state.Files.GetValueOrDefault(file.Path) is { } last && last.IsCurrent(folder, file.Sources)
            && output.Has(file.Path, last, game.IsInPackage(file.Path)))
            files.Add(file.Path, versions.Number(file.Path, last));
        else if (made.Find(file.Path) is { } unfinished && unfinished.IsCurrent(folder, file.Sources))
            Add(file.Path, unfinished);
        else
            return false;
        return true;
    }

    void Make(PlannedFile file)
    {
        var sources = new SourceReader(folder);
        PlannedFile.Result result;
        try
        {
            result = memory.Value.Run(PictureFile.MemoryFor(file.Sources, folder), () =>
            {
                using var timer = clock.CreateTimer(
                    _ => Console.Error.WriteLine($"Still packing {BundlePlan.NameOf(file.Path) ?? file.Path} ..."), null, Silence,
                    Timeout.InfiniteTimeSpan);
                return file.Make(sources);
            });
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            lock (Mistakes)
                Mistakes.AddRange(SourceException.In(file.Sources.FirstOrDefault() ?? file.Path, exception));
            return;
        }

        var packed = new PackedFile(
            new(sources.Read), file.Sources, Digests.OfBytes(result.Bytes), result.Bytes.Length, result.Dependencies)
        {
            Warnings = [.. sources.Warnings],
            IsServed = file.IsServed,
        };
        made.Add(file.Path, packed, result.Bytes);
        lock (files)
            Add(file.Path, packed);
        Interlocked.Increment(ref count);
    }

    void Add(string path, PackedFile file)
    {
        fresh.Add(path);
        files.Add(path, versions.Number(path, file));
    }
}
