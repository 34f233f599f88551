using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// The disc that lies on the ground below the entity.
public partial class SceneEntity
{
    /// <summary>How far above the ground.</summary>
    const float Lift = 0.1f;

    SceneObject? shadow;
    ModelTemplate? shadowTemplate;
    bool hasShadow;

    float ShadowLift => scale < 2 ? Lift : Lift / scale;

    /// <summary>Also while it is hidden.</summary>
    public SceneObject? GetBlobShadowNode() => shadow.OrNull();

    /// <summary>False without any model.</summary>
    public bool SetBlobShadow(bool show)
    {
        if (model.IsEmpty)
        {
            Warn("without a model it has no shadow");
            return false;
        }

        if (show && shadow == null)
            shadow = MakeShadow();
        if (shadow != null)
        {
            shadow.SetActive(show);
            if (show)
                LayShadow();
        }

        hasShadow = show;
        return true;
    }

    public void SetBlobShadowScale(float scale)
    {
        if (scale > 0 && shadow != null)
            shadow.Transform.LocalScale = new Vector3(scale);
    }

    SceneObject? MakeShadow()
    {
        var factory = TemplateFactoryManager.CurrentInstance;
        shadowTemplate = factory.DefaultTemplate();
        if (shadowTemplate == null)
            return null;
        var made = factory.Take(shadowTemplate, position);
        made.Name = $"shadow of {gameId}";
        made.Layer = model.Layer;
        made.Transform.SetParent(model.Root);
        if (kind is EntityKind.OtherRole or EntityKind.Monster)
            ReportVisibilityOf(made);
        return made;
    }

    /// <summary>Below whatever stands on the ground: a rider does not.</summary>
    void LayShadow()
    {
        if (shadow == null)
            return;
        shadow.Transform.SetParent(isRiding ? carrier!.model.Root : model.Root);
        shadow.Transform.LocalPosition = new Vector3(0, ShadowLift, 0);
    }

    /// <summary>It stays there when the entity jumps.</summary>
    void PutShadowOnGround()
    {
        if (!hasShadow || isRiding || shadow == null)
            return;
        var hasGround = TerrainHelper.FindGround(position.X, position.Z, out var ground);
        shadow.Transform.Position = position with { Y = hasGround ? ground.Point.Y + ShadowLift : position.Y };
    }

    void ReleaseShadow()
    {
        if (shadow != null)
        {
            shadow.SetActive(false);
            if (isReusable)
                TemplateFactoryManager.CurrentInstance.CacheInstance(shadowTemplate!, shadow);
            else
                EngineObject.DestroyNow(shadow);
        }

        (shadow, hasShadow) = (null, false);
    }
}
