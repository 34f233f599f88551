using System.Diagnostics;

/// <summary>One benchmark in a process of its own.</summary>
static class OwnProcess
{
    public static ProcessStartInfo Of(string benchmark)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!);

        // Started through "dotnet", the program's file comes first.
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet")
            start.ArgumentList.Add(typeof(OwnProcess).Assembly.Location);
        start.ArgumentList.Add(benchmark);
        return start;
    }
}
