using Kelmo.Engine;

namespace Kelmo;

/// <summary>Passes that go from one borrowed picture to the next.</summary>
static class PassChain
{
    /// <summary>Draws a picture into a borrowed one of that size, at least one pixel.</summary>
    public static RenderTexture Begin(RenderTexture source, int width, int height, Material material, int pass)
    {
        var size = source.Descriptor with { Width = Math.Max(width, 1), Height = Math.Max(height, 1), DepthBits = 0 };
        var picture = RenderTexture.GetTemporary(size);
        Graphics.Blit(source, picture, material, pass);
        return picture;
    }

    /// <summary>A borrowed picture like the given one, its sides divided. Never larger, and at least one pixel.</summary>
    public static RenderTexture Smaller(RenderTexture like, float divisor)
    {
        divisor = Math.Max(divisor, 1);
        return RenderTexture.GetTemporary(like.Descriptor with
        {
            Width = Math.Max((int)(like.Width / divisor), 1), Height = Math.Max((int)(like.Height / divisor), 1),
            DepthBits = 0,
        });
    }

    /// <summary>Another picture of the same size takes the place of the borrowed one, which goes back.</summary>
    public static void Continue(ref RenderTexture picture, Material material, int pass)
    {
        var next = Begin(picture, picture.Width, picture.Height, material, pass);
        RenderTexture.ReleaseTemporary(picture);
        picture = next;
    }
}
