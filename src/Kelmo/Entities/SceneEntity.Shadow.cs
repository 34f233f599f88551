using Kelmo.Engine;

namespace Kelmo;

public partial class SceneEntity
{
    /// <summary>Also while it is hidden.</summary>
    public SceneObject? GetBlobShadowNode() => Find<BlobShadow>()?.Disc;

    /// <summary>False without any model.</summary>
    public bool SetBlobShadow(bool show)
    {
        if (Model.IsEmpty)
        {
            Warn("without a model it has no shadow");
            return false;
        }

        Use<BlobShadow>().Show(show);
        return true;
    }

    /// <summary>Beside the size of the entity.</summary>
    public void SetBlobShadowScale(float scale) => Use<BlobShadow>().SetScale(scale);
}
