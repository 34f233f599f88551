namespace Kelmo.Tests;

/// <summary>A folder that is gone after the test.</summary>
sealed class TemporaryFolder : IDisposable
{
    public string Root { get; } = Directory.CreateTempSubdirectory("kelmo-test-").FullName;

    public string this[string name] => Path.Combine(Root, name);

    /// <summary>What the test has just ended may still finish a file there.</summary>
    public void Dispose()
    {
        for (var patience = new Patience(); ; Thread.Sleep(1))
        {
            try
            {
                Directory.Delete(Root, recursive: true);
                return;
            }
            catch (IOException) when (Directory.Exists(Root) && !patience.IsOver)
            {
                // Again, with what has come meanwhile.
            }
        }
    }
}
