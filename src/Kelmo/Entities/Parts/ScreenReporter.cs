using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets scripts hear when the entity comes into view and when it leaves it.</summary>
sealed class ScreenReporter : EntityPart
{
    MonoVisible? reporter;

    public MonoVisible? Reporter => reporter.OrNull();

    /// <param name="seen">Stands for the whole entity.</param>
    public void Watch(SceneObject? seen)
    {
        if (seen == null || Entity.GetGameId() < 0)
            return;
        Stop();
        reporter = seen.FindOrAdd<MonoVisible>();
        reporter.SetId(Entity.GetGameId());
    }

    public override void OnEnd() => Stop();

    public void Stop()
    {
        if (reporter == null)
            return;

        // Nobody is told that something leaves the screen when it is destroyed.
        var (ended, seen) = (reporter, reporter.SceneObject);
        reporter = null;
        var wasActive = seen.OwnActive;
        seen.SetActive(false);
        EngineObject.DestroyNow(ended);
        seen.SetActive(wasActive);
    }
}
