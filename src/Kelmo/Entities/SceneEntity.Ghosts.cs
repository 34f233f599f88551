using Kelmo.Engine;

namespace Kelmo;

// Copies of the model that stand still and fade. They need a skinned model.
public partial class SceneEntity
{
    /// <summary>Leaves copies behind wherever it goes, until they are stopped.</summary>
    /// <param name="fixedShader">In one colour, else like the model.</param>
    /// <param name="sampleInterval">Seconds from one copy to the next.</param>
    /// <param name="linger">Seconds after the end for which copies are kept for the next time.</param>
    public void SetMotionGhost(bool fixedShader, Colour colour, float sampleInterval, float maxCount, float linger)
    {
        if (NeedsSkin() != null)
            Use<MotionGhosts>().Start(fixedShader, colour, sampleInterval, Maths.ToInt32(maxCount), linger);
    }

    public void StopMotionGhost() => Find<MotionGhosts>()?.End();

    /// <summary>Lays a row of copies before it, each at a later moment of the animation that plays.</summary>
    /// <param name="createInterval">Seconds from one copy to the next.</param>
    /// <param name="distanceStep">Metres from one copy to the next.</param>
    public void StartSkillGhost(
        float alpha, int maxCount, float lifeTime, float fadeOutTime, float createInterval, float distanceStep)
    {
        if (NeedsSkin() != null)
            Use<SkillGhosts>().Start(alpha, maxCount, lifeTime, fadeOutTime, createInterval, distanceStep);
    }
}
