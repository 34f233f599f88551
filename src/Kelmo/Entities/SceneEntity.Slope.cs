namespace Kelmo;

public partial class SceneEntity
{
    /// <summary>While on, the model tilts with the ground as it moves.</summary>
    public void SetFollowGroundSlope(bool on) => Place.SetFollowsSlope(on);
}
