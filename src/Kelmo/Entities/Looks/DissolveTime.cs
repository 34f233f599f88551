using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets a model dissolve, or appear, as soon as it is there. Its materials need not know how.</summary>
public abstract class DissolveTime : ScriptComponent
{
    const string ShaderName = "Character/Dissolve";

    static readonly ClientValue<List<Material>> scratch = new(static () => []);

    /// <summary>Times the usual one.</summary>
    public float mSpeed = 1;

    SkinnedMeshRenderer[] skins = [];
    Shader? dissolving;
    Shader? usual;
    float amount;

    /// <summary>From 0, whole, to 1, gone.</summary>
    protected abstract float Start { get; }

    /// <summary>In a second.</summary>
    protected abstract float Change { get; }

    protected override void OnStart()
    {
        amount = Start;
        skins = this.ComponentsBelow<SkinnedMeshRenderer>();
        if (skins is not [{ SharedMaterial: { } material }, ..])
        {
            Enabled = false;
            return;
        }

        usual = material.Shader;
        dissolving = material.HasProperty(ShaderRegistry.DissolveAmountId)
            ? usual
            : ShaderRegistry.Current.FindShader(ShaderName);
        Show();
    }

    protected override void OnFrame()
    {
        amount = Math.Clamp(amount + GameClock.FrameTime * mSpeed * Change, 0, 1);
        Show();
        if (amount == (Change < 0 ? 0 : 1))
            EngineObject.Destroy(this);
    }

    /// <summary>On whatever materials the model has now, for scripts may change them meanwhile.</summary>
    void Show()
    {
        foreach (var skin in skins)
        {
            if (skin == null)
                continue;
            skin.GetMaterials(scratch.Value);
            foreach (var material in scratch.Value)
            {
                if (material == null)
                    continue;
                material.Shader = amount > 0 ? dissolving : usual;
                material.SetFloat(ShaderRegistry.DissolveAmountId, amount);
            }
        }
    }
}
