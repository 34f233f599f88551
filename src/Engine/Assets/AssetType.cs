namespace Kelmo.Engine;

internal sealed class AssetType(Type type, Func<AssetSource, EngineObject> read)
{
    public Type Type => type;

    /// <summary>Whatever goes wrong in damaged data comes out as one kind of exception.</summary>
    public EngineObject Read(AssetSource source)
    {
        try
        {
            var asset = read(source);
            asset.Name = source.Name;
            return asset;
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or ArgumentException or FormatException or OverflowException)
        {
            throw new AssetFormatException(exception.Message);
        }
    }
}
