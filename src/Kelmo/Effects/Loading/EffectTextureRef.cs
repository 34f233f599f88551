using Kelmo.Engine;

namespace Kelmo;

/// <summary>A texture with the number of its users, for scripts to keep.</summary>
public class EffectTextureRef(Texture? texture, int refCount)
{
    public Texture? mTexture = texture;
    public int mRefCount = refCount;
}
