namespace Kelmo.Packer;

/// <summary>game.json: versions, and which bundles players fetch only when they need them.</summary>
internal sealed record GameFile(int AppVersion, int ResVersion, string[] Downloads)
{
    public const string FileName = "game.json";

    public static GameFile Read(SourceReader sources)
    {
        var game = new GameFile(1, 50, []);
        if (!sources.Has(FileName))
            return game;
        foreach (var (name, value) in sources.Json(FileName).Record())
        {
            game = name switch
            {
                "appVersion" => game with { AppVersion = Version(value) },
                "resVersion" => game with { ResVersion = Version(value) },
                "downloads" => game with { Downloads = [.. value.List().Select(static item => item.Text())] },
                _ => throw value.Error($"a game has no \"{name}\", only appVersion, resVersion and downloads"),
            };
        }

        return game;
    }

    public bool IsDownload(string bundle) => Downloads.Contains(bundle);

    static int Version(SourceValue value) =>
        value.Plain is long number and > 0 and < int.MaxValue ? (int)number
            : throw value.Wrong("expected a whole number above 0");
}
