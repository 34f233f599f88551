/*
 * Holds the client to two rules by comparing what is there with lists kept by hand. The first test
 * reads the C# sources as text, ranks each file by its folder and looks for names of types that
 * live in a later folder. The second uses reflection on the assembly that holds Client and looks
 * for static fields whose content can change. The lists are compared differently: Known must match
 * exactly, while OfTheProcess only limits what may exist.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Kelmo.Tests;

/// <summary>The client's rooms stand on each other, and what changes in them belongs to the client object.</summary>
public sealed partial class FloorTests
{
    /// <summary>
    /// The position is the rank: Core is 0 and Faces is 11, and a file may name types of its own
    /// folder or an earlier one. A folder that isn't listed here isn't read at all, so a new one
    /// has to be added at its right height.
    /// </summary>
    static readonly string[] Floors =
        ["Core", "Resources", "Render", "Script", "Platform", "Effects", "Entities", "World", "UI", "Net", "Client", "Faces"];

    /// <summary>Lines that name a higher room, by file and type. Each new one is a door in the wrong wall.</summary>
    static readonly HashSet<string> Known =
    [
        "Core/Host/AndroidBridge.cs: ResourceIndexManager",
        "Core/Host/AndroidBridge.cs: UnzipWorker",
        "Effects/Entities/EntityEffect.cs: SceneEntity",
        "Platform/PlatformSdkBridge.cs: Client",
        "Platform/PlatformSdkBridge.cs: UILoadPanel",
        "Render/FrameRateMonitor.cs: PowerSaveMode",
        "Resources/Index/ResourceIndexManager.cs: FileReleaseState",
    ];

    /// <summary>What one process shares, whoever its client is: files, measurements, and empty things for the next use.</summary>
    static readonly HashSet<string> OfTheProcess =
    [
        "EffectTree.spare", "LaunchArguments.Values", "LogFile.Shared", "ProfileSampler.AllSamples", "StagedFile.Writers",
        "ClientParts.current", "ClientParts.kinds", "ConnectionManager.lastHandle", "ConnectionManager.lastId",
        "EntityAnimator.callbackCount",
        "ProfileSampler.mainThread", "ProfileSampler.referenceMemory",
        "ProfileSampler.referenceTime", "UIUtil.CenterAnchor",
    ];

    [Fact]
    public void Nobody_calls_a_higher_floor()
    {
        var root = Path.Combine(SourceFolder(), "../../src/Kelmo");
        var files = Floors.SelectMany((floor, number) =>
            Directory.EnumerateFiles(Path.Combine(root, floor), "*.cs", SearchOption.AllDirectories)
                .Select(path => (Name: Path.GetRelativePath(root, path), Floor: number, Text: Code(path)))).ToList();
        // A type declared in parts on several floors counts for the lowest: parts in Core (0) and
        // UI (8) give 0, so each floor may name it.
        var homes = files.Where(file => file.Text.Contains("\nnamespace Kelmo;", StringComparison.Ordinal))
            .SelectMany(file => Declaration().Matches(file.Text).Select(match => (match.Groups[1].Value, file.Floor)))
            .GroupBy(type => type.Value, type => type.Floor)
            .ToDictionary(type => type.Key, type => type.Min());
        // Distinct gives one line per file and name, however often the file uses it.
        var upward = files.SelectMany(file => Name().Matches(file.Text).Select(match => match.Value).Distinct()
            .Where(name => homes.TryGetValue(name, out var floor) && floor > file.Floor)
            .Select(name => $"{file.Name}: {name}"));
        // Both sides are sorted because the comparison goes item by item. An entry whose reference
        // has gone fails as well and must be deleted from Known.
        Assert.Equal(Known.Order(StringComparer.Ordinal), upward.Order(StringComparer.Ordinal));
    }

    [Fact]
    public void What_changes_belongs_to_the_client()
    {
        // Constants are literals and drop out. A readonly field still counts when its type can
        // grow, since its content changes though the reference doesn't.
        var changing = typeof(Client).Assembly.GetTypes()
            .Where(type => !type.ContainsGenericParameters && !type.IsDefined(typeof(CompilerGeneratedAttribute)))
            .SelectMany(type => type.GetFields(
                BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            .Where(field => !field.IsLiteral && (!field.IsInitOnly || CanGrow(field.FieldType)))
            .Select(field => $"{field.DeclaringType!.Name}.{field.Name}");
        // This looks one way only: an entry without a field passes.
        Assert.Empty(changing.Except(OfTheProcess));
    }

    /// <summary>Tables that never change are frozen, or arrays.</summary>
    static bool CanGrow(Type type) => !type.IsArray && type.Namespace != "System.Collections.Frozen"
        && (type.GetInterfaces().Any(face => face == typeof(ICollection)
                || face.IsGenericType && face.GetGenericTypeDefinition() == typeof(ICollection<>))
            || typeof(IPoolFigures).IsAssignableFrom(type));

    static string Code(string path) => Aside().Replace(File.ReadAllText(path), "");

    /// <summary>
    /// The compiler fills in the path of this source file at the call, so the sources must still
    /// lie where they were built.
    /// </summary>
    static string SourceFolder([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;

    [GeneratedRegex("//[^\n]*|\"(\\\\.|[^\"\\\\\n])*\"")]
    private static partial Regex Aside();

    /// <summary>
    /// Only declarations at the start of a line match, so indented nested types have no floor. The
    /// greedy prefix makes "record struct Foo" yield Foo, not struct.
    /// </summary>
    [GeneratedRegex(@"^(?:\w+ )*(?:class|struct|enum|interface|record) (\w+)", RegexOptions.Multiline)]
    private static partial Regex Declaration();

    /// <summary>Not those of constants, which may be called like a type.</summary>
    [GeneratedRegex(@"(?<![\w.]|const string )[A-Z]\w+")]
    private static partial Regex Name();
}
