using System.Runtime.InteropServices;

namespace Kelmo.Packer;

/// <summary>
/// A folder that changes as a whole. Its next state grows beside it, out of the same files where they stay, and takes its
/// place in one step: whoever reads from it finds the old state or the new one, also when the packer is killed.
/// </summary>
internal sealed partial class OutputTree
{
    const int CurrentFolder = -100;
    const uint Exchange = 2;

    readonly string folder, next, former;
    readonly HashSet<string> folders = new(StringComparer.Ordinal);

    public OutputTree(string folder)
    {
        // A link stays one: what it leads to changes.
        if (Directory.Exists(folder))
            folder = Directory.ResolveLinkTarget(folder, returnFinalTarget: true)?.FullName ?? folder;
        (this.folder, next, former) = (folder, folder + ".new", folder + ".old");
        if (!Directory.Exists(folder) && Directory.Exists(former))
            Directory.Move(former, folder);
        Clear();
        if (Directory.Exists(folder))
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories))
                Files.Add(file.FullName[(folder.Length + 1)..], file.Length);
    }

    /// <summary>What lies there now, as paths from the folder on, with its length.</summary>
    public Dictionary<string, long> Files { get; } = new(StringComparer.Ordinal);

    public void Keep(string path) => Take(path, Path.Combine(folder, path));

    /// <summary>Both places have the file then, without a copy where the disk can do that.</summary>
    public void Take(string path, string file)
    {
        var target = Prepare(path);
        if (link(file, target) != 0)
            File.Copy(file, target);
    }

    public void Write(string path, byte[] bytes) => File.WriteAllBytes(Prepare(path), bytes);

    public byte[] ReadNext(string path) => File.ReadAllBytes(Path.Combine(next, path));

    public void Place()
    {
        if (renameat2(CurrentFolder, folder, CurrentFolder, next, Exchange) != 0)
        {
            // There is none yet, or the disk cannot exchange folders.
            if (Directory.Exists(folder))
                Directory.Move(folder, former);
            Directory.Move(next, folder);
        }

        Clear();
    }

    void Clear()
    {
        foreach (var rest in (string[])[next, former])
            if (Directory.Exists(rest))
                Directory.Delete(rest, recursive: true);
    }

    string Prepare(string path)
    {
        var target = Path.Combine(next, path);
        if (Path.GetDirectoryName(target) is { } owner && folders.Add(owner))
            Directory.CreateDirectory(owner);
        return target;
    }

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int link(string file, string target);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int renameat2(int oldFolder, string oldPath, int newFolder, string newPath, uint flags);
}
