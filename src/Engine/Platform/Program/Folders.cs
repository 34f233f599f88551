namespace Kelmo.Engine;

/// <summary>Where the program finds its files and where it may write.</summary>
public sealed record Folders
{
    /// <summary>The installed game, as it was packed.</summary>
    public string Data { get; init; } = Path.Combine(AppContext.BaseDirectory, "package");

    /// <summary>The writable files. What is only a cache lies below it.</summary>
    public string Storage { get; init; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "kelmo");

    public string Temporary => Path.Combine(Storage, "cache");
}
