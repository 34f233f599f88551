/*
 * Keeps six square pictures in memory and copies them to graphics memory as one cube texture.
 * Pixels enter through SetPixels or, from a drawn target, through Take; both leave the GPU
 * untouched. Upload sends the six faces together when isChanged is set, which Take does itself and
 * SetPixels leaves to Apply.
 */
namespace Kelmo.Engine;

/// <summary>Six square pictures around a point: right, left, up, down, forward, back.</summary>
public sealed class CubeMap : Texture
{
    public const int FaceCount = 6;

    readonly Picture[] faces = new Picture[FaceCount];
    readonly bool hasMips;
    /// <summary>
    /// Starts as true so that the first Upload sends the new faces even without a call to Apply.
    /// </summary>
    bool isChanged = true;

    public CubeMap(int size, TextureFormat format, bool mipChain)
    {
        CheckSize(size, size);
        hasMips = mipChain;
        Size = (size, size);
        for (var face = 0; face < FaceCount; face++)
            faces[face] = new Picture(size, size, format);
    }

    public override TextureDimension Dimension => TextureDimension.Cube;

    public override bool IsReadable => true;

    private protected override bool HasMips => hasMips;

    public Colour[] GetPixels(int face)
    {
        var colours = ObjectMemory.NewArray<Colour>(Width * Height);
        Face(face).CopyTo(0, 0, Width, Height, colours);
        return colours;
    }

    public void SetPixels(Colour[] colours, int face) => Face(face).CopyFrom(0, 0, Width, Height, colours);

    /// <summary>Shows what was written since the last call.</summary>
    public void Apply() => isChanged = true;

    /// <summary>One face as a camera drew it.</summary>
    internal void Take(int face, RenderTexture drawn)
    {
        // ReadActive works on the active target, so that is switched for the read and then put
        // back. The picture replaces the face, so it must be Width pixels on each side: Upload
        // passes that size with its bytes.
        var before = RenderTexture.Active;
        RenderTexture.Active = drawn;
        faces[face] = Runtime.Current.Rendering.ReadActive(drawn.Area, TextureFormat.Rgba32).To(faces[face].Format);
        RenderTexture.Active = before;
        isChanged = true;
    }

    private protected override void Upload(GraphicsDevice device, GpuHandle target)
    {
        var size = (long)faces[0].Bytes.Length * FaceCount;
        // Unchanged faces are sent again only when FindsRoom returns true.
        if (!isChanged && !FindsRoom(device, size))
            return;
        isChanged = false;
        var fits = HasRoom(device, target, size);
        // Without room each face is sent with a side of 1, and the target's size is recorded as 0.
        var side = fits ? Width : 1;
        for (var face = 0; face < FaceCount; face++)
            device.SetPixels(target, face, 0, side, side, Formats.Of(faces[face].Format), faces[face].Bytes);
        if (hasMips)
            device.GenerateMips(target, isCube: true);
        target.Size = fits ? size : 0;
    }

    /// <summary>
    /// The cast turns -1 into 4294967295, so one comparison rejects both ends.
    /// </summary>
    Picture Face(int face) => (uint)face < FaceCount
        ? faces[face]
        : throw new ArgumentOutOfRangeException(nameof(face), face, "a cube has faces 0 to 5");
}
