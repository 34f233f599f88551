namespace Kelmo.Engine;

internal sealed class AssetType(Type type, Func<AssetSource, EngineObject> read)
{
    public bool Is(Type exact) => type == exact;

    /// <summary>The exact class shows only when the asset is there: the kind may stand for several.</summary>
    public bool MayBe(Type? wanted) => wanted == null || wanted.IsAssignableFrom(type) || type.IsAssignableFrom(wanted);

    /// <summary>Whatever goes wrong in damaged data comes out as one kind of exception.</summary>
    public EngineObject Read(AssetSource source)
    {
        try
        {
            var asset = read(source);
            // A shader bears the name in its text, by which materials look for it.
            if (asset is not Shader)
                asset.Name = source.Name;
            return asset;
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException
            or ArgumentException or FormatException or OverflowException)
        {
            throw new AssetFormatException(exception.Message);
        }
    }
}
