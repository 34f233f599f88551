using System.Diagnostics;
using System.Reflection;

// A benchmark is a static class with a method Run(); its class name is the argument that starts it.
var benchmarks = Assembly.GetExecutingAssembly().GetTypes()
    .Where(type => type.IsClass && type.GetMethod("Run", BindingFlags.Public | BindingFlags.Static, []) != null)
    .OrderBy(type => type.Name, StringComparer.Ordinal)
    .ToArray();
if (args.Length == 0)
{
    Console.WriteLine("dotnet run -c Release --project benchmarks NAME... | all");
    foreach (var benchmark in benchmarks)
        Console.WriteLine("  " + benchmark.Name);
    return 0;
}

// Each has a process of its own: two Lua machines in one would end it.
if (args[0] == "all")
    return benchmarks.Count(static type =>
    {
        using var run = Process.Start(OwnProcess.Of(type.Name))!;
        run.WaitForExit();
        return run.ExitCode != 0;
    });

foreach (var benchmark in benchmarks.Where(type => args.Contains(type.Name)))
{
    Console.WriteLine($"== {benchmark.Name}");
    benchmark.GetMethod("Run", [])!.Invoke(null, null);
}

return 0;
