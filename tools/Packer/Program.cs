using System.Diagnostics;
using Kelmo;
using Kelmo.Packer;

const string Help = """
    ./pack GAME OUT [option...]
      GAME is a folder like game/. OUT gets package/, what is installed, and server/, what the resource server hands out.
      --mask        mask texts and bundles of the package and store bundles under other names
      --offset N    instead of masking bundles, put N bytes before each
    """;

if (args.Length < 2 || args[..2].Any(static folder => folder.StartsWith('-')) || args.Contains("--help"))
{
    Console.WriteLine(Help);
    return args.Contains("--help") ? 0 : 2;
}

if (!Path.GetRelativePath(args[0], args[1]).StartsWith("..", StringComparison.Ordinal))
{
    Console.Error.WriteLine($"{args[1]} lies in {args[0]} and would be packed with it: name a folder outside.");
    return 2;
}

try
{
    var clock = Stopwatch.StartNew();
    var options = Options(args[2..]);
    var defaults = Path.Combine(AppContext.BaseDirectory, "Defaults");
    var packer = new GamePacker(new SourceFolder(defaults, args[0]), args[1], options);
    var report = packer.Pack();
    foreach (var warning in report.Warnings)
        Console.Error.WriteLine($"warning: {warning}");
    Console.WriteLine($"{report.Made} of {report.All} files packed in {clock.Elapsed.TotalSeconds:F1} s");
    return 0;
}
catch (AggregateException exception) when (exception.InnerExceptions.All(static fault => fault is SourceException))
{
    foreach (var fault in exception.InnerExceptions)
        Console.Error.WriteLine(fault.Message);
    return 1;
}
catch (Exception exception) when (exception is SourceException or IOException
    or UnauthorizedAccessException or ArgumentException)
{
    Console.Error.WriteLine(exception.Message);
    return 1;
}

static PackOptions Options(string[] words)
{
    // Any keys will do: the package carries them. They stay the same, so that unchanged files need no packing.
    var masked =
        new PackOptions(BlockScrambler.HashString(1, "texts"), BlockScrambler.HashString(1, "bundles"), 0, true);
    return words switch
    {
        [] => new PackOptions(),
        ["--mask"] => masked,
        ["--offset", var number] when int.TryParse(number, out var offset) && offset > 0 =>
            masked with { BundleKey = 0, Offset = offset },
        _ => throw new ArgumentException($"{string.Join(' ', words)} is not understood; --help lists the options"),
    };
}
