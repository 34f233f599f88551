using Kelmo;
using Kelmo.Demos;
using Kelmo.Desktop;
using Kelmo.Engine;

try
{
    return Start(CommandLine.Parse(args));
}
catch (Exception exception) when (exception is ArgumentException or PlatformException or IOException)
{
    Console.Error.WriteLine(exception.Message);
    return 2;
}

static int Start(CommandLine line)
{
    if (line.WantsHelp)
    {
        Console.WriteLine(CommandLine.Help);
        return 0;
    }

    if (line.Surface != null)
    {
        ScriptSurface.Write(line.Surface);
        return 0;
    }

    if (line.WantsDemo && line.Demo == null)
    {
        foreach (var known in Demo.All)
            Console.WriteLine($"{known.GetType().Name,-20} {known.Summary}");
        return 0;
    }

    var name = line.Demo ?? nameof(Village);
    var demo = Demo.Find(name) ?? throw new ArgumentException($"There is no demo \"{name}\"; --demo alone lists them");
    EngineLog.PrintsLines = true;
    using var loop = new GameLoop(line.Engine);
    demo.Build();
    return loop.Run();
}
