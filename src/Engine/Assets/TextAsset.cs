/*
 * Holds the content as bytes and decodes them as UTF-8 at each read of the text.
 */
using System.Text;

namespace Kelmo.Engine;

/// <summary>Text or any other bytes that no other asset type fits.</summary>
public class TextAsset : EngineObject
{
    readonly byte[] bytes;

    public TextAsset() : this("")
    {
    }

    public TextAsset(string? text) : this(Encoding.UTF8.GetBytes(text ?? ""))
    {
    }

    internal TextAsset(byte[] bytes) => this.bytes = bytes;

    public string Text => Encoding.UTF8.GetString(bytes);

    /// <summary>
    /// A new array each time, so changes to it do not reach the asset.
    /// </summary>
    public byte[] Bytes => [.. bytes];

    public string ToText() => Text;

    public override string ToString() => Text;

    private protected override EngineObject Duplicate() => new TextAsset(bytes) { Name = Name };
}
