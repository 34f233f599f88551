using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// A line of pictures of an atlas that stands in the world, such as the digits of a damage number. The pictures may
/// have names of any length: the text is all names without gaps, and <see cref="TextLen"/> says where each one ends.
/// </summary>
public class UIMeshText : ScriptComponent
{
    const string ObjectName = "Mesh Text";

    static readonly int alphaId = Shader.PropertyId("_Alpha");

    readonly PropertyBlock look = new();

    [Stored("_atlasName")]
    string atlasName = "";

    [Stored("_text")]
    string text = "";

    [Stored("_textLen")]
    string lengths = "";

    /// <summary>With which the text was drawn last.</summary>
    MeshTextAtlas? atlas;
    SpriteRow? row;

    /// <summary>The names of the pictures. A new text is drawn with the atlas and the lengths of this moment.</summary>
    public string Text
    {
        get => text;
        set
        {
            value ??= "";
            if (text == value && atlas == MeshTextAtlases.Current.Find(atlasName))
                return;
            text = value;
            Rebuild();
        }
    }

    /// <summary>
    /// One character for each picture, which tells the length of its name: 1 to 9, then : ; and so on.
    /// </summary>
    public string TextLen
    {
        get => lengths;
        set => lengths = value ?? "";
    }

    /// <summary>Counts from the next text on.</summary>
    public string AtlasName
    {
        get => atlasName;
        set
        {
            value ??= "";
            if (atlasName == value)
                return;
            atlasName = value;

            // It comes into memory now, also when there is nothing to show yet.
            MeshTextAtlases.Current.Find(value);
        }
    }

    MeshRenderer Renderer => SceneObject.FindOrAdd<MeshRenderer>();

    /// <summary>A copy that was never shown has a text that nobody has drawn.</summary>
    Vector2 Size
    {
        get
        {
            if (row == null)
                Rebuild();
            return row!.Size;
        }
    }

    public static UIMeshText Create(SceneObject? parent)
    {
        var target = new SceneObject(ObjectName);
        if (parent != null)
        {
            target.Transform.SetParent(parent.Transform, false);
            target.Layer = parent.Layer;
        }

        return target.AddComponent<UIMeshText>();
    }

    /// <summary>
    /// Of the last text that was drawn, in pixels of the atlas. These are the units of the text's object.
    /// </summary>
    public float Width() => Size.X;

    public float Height() => Size.Y;

    public void SetSorting(string layerName, int order) =>
        (Renderer.SortingLayerName, Renderer.SortingOrder) = (layerName, order);

    internal void SetAlpha(float alpha)
    {
        look.SetFloat(alphaId, alpha);
        Renderer.SetPropertyBlock(look);
    }

    protected override void OnCreated() => Rebuild();

    protected override void OnEnded() => row?.Dispose();

    /// <summary>What cannot be drawn leaves the object without a picture.</summary>
    void Rebuild()
    {
        row ??= new SpriteRow();
        var (filter, renderer, former) = (SceneObject.FindOrAdd<MeshFilter>(), Renderer, atlas);
        filter.SharedMesh = null;
        atlas = MeshTextAtlases.Current.Find(atlasName);
        if (atlas != former)
            renderer.SharedMaterial = atlas?.Material;
        if (atlas == null || text.Length == 0)
            return;
        row.Clear();
        var start = 0;
        foreach (var mark in lengths)
        {
            var length = mark - '0';
            if (length < 0 || length > text.Length - start)
                throw new ArgumentException($"the text '{text}' has no name of {length} characters at {start}");
            row.Add(atlas.FindSprite(text.AsSpan(start, length)));
            start += length;
        }

        filter.SharedMesh = row.Build(atlas.Texture);
    }
}
