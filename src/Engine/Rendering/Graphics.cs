using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Draws at once, for callbacks of cameras. No destination means what the camera draws into, or the screen.</summary>
public static class Graphics
{
    /// <summary>Swaps front and back faces, for mirrored pictures. Read by a camera after its callbacks.</summary>
    public static bool InvertCulling
    {
        get => Rendering.InvertsCulling;
        set => Rendering.InvertsCulling = value;
    }

    static RenderSystem Rendering => Runtime.Current.Rendering;

    /// <summary>Copies a picture, stretched to fit. The destination stays active.</summary>
    public static void Blit(Texture? source, RenderTexture? destination) => Rendering.Blit(destination.OrNull(), source.OrNull());

    /// <summary>What the active target shows at this moment, stretched to fit. That target stays active.</summary>
    public static void CopyActive(RenderTexture destination) => Rendering.CopyActive(destination);

    /// <summary>
    /// Takes a picture through a material, whose main texture is the source for this once. Without a pass number, every
    /// pass is drawn in turn. The destination stays active.
    /// </summary>
    public static void Blit(Texture? source, RenderTexture? destination, Material material, int pass = -1) =>
        Rendering.Blit(destination.OrNull(), source.OrNull(), material, pass);

    /// <summary>Draws a mesh with the pass that <see cref="Material.ActivatePass"/> chose.</summary>
    public static void DrawMeshNow(Mesh mesh, Vector3 position, Quaternion rotation) =>
        DrawMeshNow(mesh, Matrix4x4.Trs(position, rotation, Vector3.One));

    public static void DrawMeshNow(Mesh mesh, Matrix4x4 toWorld) => Rendering.DrawNow(mesh, toWorld);

    /// <summary>Lines over the active target, whose sides run from 0 to 1 from the bottom left.</summary>
    public static void DrawLinesNow(ReadOnlySpan<Line> lines) => Rendering.DrawNow(lines);

    /// <summary>Makes two halves of targets active.</summary>
    public static void SetTarget(RenderBuffer colour, RenderBuffer depth) => Rendering.SetActive(colour, depth);

    /// <summary>Clears the active target.</summary>
    public static void Clear(bool depth, bool colour, Colour background) => Rendering.ClearActive(
        (depth ? ClearParts.Depth | ClearParts.Stencil : ClearParts.None) | (colour ? ClearParts.Colour : ClearParts.None),
        background);
}
