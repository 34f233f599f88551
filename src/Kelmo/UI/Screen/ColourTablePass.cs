using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Replaces every colour by the one that a table has for it.</summary>
/// <remarks>
/// A table is a row of squares, as many as each has pixels to a side: red grows to the right, green upwards, blue from
/// square to square.
/// </remarks>
public sealed class ColourTablePass : PicturePass
{
    static readonly int Table = Shader.PropertyId("_Table");
    static readonly int Measures = Shader.PropertyId("_Measures");

    /// <summary>Without one the picture stays as it is.</summary>
    public Texture2D? table;

    /// <summary>How much of the new colour comes in, from 0 to 1.</summary>
    public float blend = 1;

    readonly Dictionary<string, Texture2D> tables = new(StringComparer.Ordinal);

    internal override int Order => 50;

    /// <summary>Takes the table from the textures of the UI.</summary>
    internal void Use(string folder, string name)
    {
        var key = UIResManager.TextureKey(folder, name);
        if (tables.TryGetValue(key, out table) && table.IfCurrent() != null)
            return;
        if (tables.Remove(key))
            UIResManager.Current.ReleaseAsset(key);
        try
        {
            table = Load(folder, name, key);
            tables.Add(key, table);
        }
        catch (Exception exception) when (exception is FileNotFoundException or InvalidDataException)
        {
            ClientLog.Warning("No colour table {0}: {1}", key, exception.Message);
        }
    }

    protected override void OnDestroyed()
    {
        foreach (var key in tables.Keys)
            UIResManager.Current.ReleaseAsset(key);
    }

    static Texture2D Load(string folder, string name, string key)
    {
        var texture = UIResManager.Current.GetTexture(folder, name);
        if (texture is Texture2D found && found.Width == found.Height * found.Height)
            return found;
        UIResManager.Current.ReleaseAsset(key);
        throw new InvalidDataException("it is no row of squares");
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        if (table == null || !(blend > 0))
        {
            Graphics.Blit(source, destination);
            return;
        }

        table.FilterMode = FilterMode.Bilinear;
        material.SetTexture(Table, table);
        material.SetVector(Measures, new Vector4(1f / table.Width, 1f / table.Height, table.Height - 1, blend));
        Graphics.Blit(source, destination, material, 0);
    }
}
