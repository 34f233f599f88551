/*
 * Answers a constant false, whatever the state of the entity.
 */
namespace Kelmo;

public partial class SceneEntity
{
    public bool GetGhostFollowsPose() => false;
}
