namespace Kelmo;

public partial class SceneEntity
{
    /// <summary>Puts lights on bones, joined by lines, to be lit one after the other.</summary>
    /// <param name="bones">Names with # between them.</param>
    /// <param name="activateFx">Played once where a light is lit.</param>
    /// <param name="linkFx">Has a line.</param>
    /// <param name="linkWidth">In metres.</param>
    /// <param name="startStep">The next to be lit, from 0; all before it are.</param>
    public void StartGenGuLight(
        string? bones, string? unactiveFx, string? activeFx, string? prepareFx, string? activateFx, string? linkFx,
        float linkWidth, int startStep, int count)
    {
        if (NeedsModel())
            Use<LightChain>().Start(
                bones, new(unactiveFx, activeFx, prepareFx, activateFx, linkFx), linkWidth, startStep, count);
    }

    /// <summary>Lights all before the step.</summary>
    public void SetGenGuLightStep(int step) => Find<LightChain>()?.GoTo(step);

    public void DestroyGenGuLight() => Find<LightChain>()?.End();
}
