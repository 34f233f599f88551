namespace Kelmo;

public partial class ClientUtil
{
    /// <summary>Where the entity stands for itself, whatever its model does.</summary>
    public static void GetEntityPosition(SceneEntity? entity, out float x, out float y, out float z) =>
        Split(entity?.GetPosition() ?? default, out x, out y, out z);
}
