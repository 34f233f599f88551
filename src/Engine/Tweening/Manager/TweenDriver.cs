namespace Kelmo.Engine;

/// <summary>Stands for the running tweens in the scene. The frame loop advances them, after animations.</summary>
public sealed class TweenDriver : ScriptComponent
{
    protected internal override void OnDestroyed() => Runtime.Current.Tweens.ReportUsage();
}
