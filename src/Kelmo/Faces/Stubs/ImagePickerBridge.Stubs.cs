/*
 * Offers a static call that returns at once without effect.
 */
namespace Kelmo;

public partial class ImagePickerBridge
{
    public static void EmptyStatic()
    {
    }
}
