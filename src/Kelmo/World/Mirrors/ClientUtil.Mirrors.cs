namespace Kelmo;

public partial class ClientUtil
{
    /// <summary>
    /// Lets an object show the mirrored main role; off, no object does. Nothing happens without a main camera.
    /// </summary>
    /// <param name="pixels">On each side of the mirrored picture; 0 leaves it as it is.</param>
    public static void SetPlaneReflection(bool on, int pixels, string? objectName)
    {
        if (PlaneReflection.GetOrCreate() is not { } reflection)
            return;
        if (on)
        {
            reflection.RegisterMaterial(objectName);
            reflection.SetTextureSize(pixels);
        }

        reflection.Enabled = on;
    }
}
