using Kelmo.Engine;

namespace Kelmo;

/// <summary>A moving entity leaves copies behind, which fade.</summary>
sealed class MotionGhosts : PassingLook
{
    const string ShaderName = "Character/Ghost";
    const float ShortestInterval = 0.01f;

    /// <summary>How ghostly a copy in the model's own picture is.</summary>
    const float Paleness = 0.05f;

    GhostGroup? ghosts;
    Colour colour;
    float interval;
    float wait;
    float lingerTime;
    int most;
    bool isOneColour;
    bool isEnding;

    /// <param name="inOneColour">Else in the colours of the model.</param>
    /// <param name="seconds">From one copy to the next.</param>
    /// <param name="linger">Seconds after the end for which copies stay ready for the next time.</param>
    public void Start(bool inOneColour, Colour newColour, float seconds, int count, float linger)
    {
        if (ghosts != null && isOneColour != inOneColour)
            EndGhosts();
        isOneColour = inOneColour;
        (colour, most, lingerTime, isEnding) = (newColour, Math.Clamp(count, 0, GhostGroup.Most), linger, false);
        interval = seconds > ShortestInterval ? seconds : ShortestInterval;
        wait = 2 * interval;
        if (count != most)
            Entity.Warn($"it leaves {most} copies behind, not {count}");
        ghosts ??= new GhostGroup(Model, Dress);
        ghosts.PutAllAway();
        Begin();
    }

    /// <summary>No copy is to be seen any more.</summary>
    public void End()
    {
        ghosts?.PutAllAway();
        (isEnding, wait) = (true, lingerTime);
    }

    public override void OnModelLeaves()
    {
        base.OnModelLeaves();
        EndGhosts();
    }

    protected override bool GoOn()
    {
        wait -= GameClock.FrameTime;
        if (isEnding)
            return wait > 0;
        Fade();
        if (wait > 0)
            return true;
        wait = interval;
        if (most == 0 || Entity.IsHidden)
            return true;
        while (ghosts!.Shown.Count >= most)
            ghosts.PutOldestAway();
        ghosts.Add().SetColour(colour);
        return true;
    }

    protected override void TakeOff() => EndGhosts();

    /// <summary>A copy is gone when as many as there may be have come after it.</summary>
    void Fade()
    {
        var lifeTime = interval * most;
        foreach (var ghost in ghosts!.Shown)
        {
            ghost.Age += GameClock.FrameTime;
            ghost.SetColour(colour with { A = colour.A * MathF.Max(1 - ghost.Age / lifeTime, 0) });
        }

        while (ghosts.Shown is [{ } oldest, ..] && oldest.Age >= lifeTime)
            ghosts.PutOldestAway();
    }

    void EndGhosts()
    {
        ghosts?.End();
        ghosts = null;
    }

    void Dress(Material material)
    {
        var shaders = ShaderRegistry.Current;
        material.Shader = isOneColour ? shaders.FindShader(ShaderName) : shaders.GetReplacementShader(material.Shader);
        material.SetFloat(ShaderRegistry.GhostFloatId, Paleness);
        material.SetFloat(ShaderRegistry.BrightnessId, 1);
    }
}
