namespace Kelmo.Engine;

/// <summary>Targets that callers borrow. One that is out stays out; one that lies idle for a while is freed.</summary>
internal sealed class TemporaryTargets
{
    const int IdleFrames = 30;

    readonly List<(RenderTexture Target, int Frame)> idle = [];

    public RenderTexture Take(in RenderTextureDescriptor descriptor)
    {
        var index = idle.Count - 1;
        while (index >= 0 && (idle[index].Target.Descriptor != descriptor || !idle[index].Target.IsAlive))
            index--;
        RenderTexture target;
        if (index < 0)
        {
            target = new RenderTexture(descriptor) { Name = "Temporary" };
        }
        else
        {
            target = idle[index].Target;
            idle.RemoveAt(index);
            target.WrapMode = TextureWrapMode.Clamp;
            target.FilterMode = FilterMode.Bilinear;
            (target.AutoMips, target.AnisotropyLevel, target.MipBias) = (true, 1, 0);
            target.Discard();
        }

        target.IsBorrowed = true;
        return target;
    }

    /// <summary>Whoever still shows the target goes on showing it, with whatever the next borrower draws.</summary>
    public void Return(RenderTexture target)
    {
        if (target == null || !target.IsBorrowed)
            return;
        target.IsBorrowed = false;
        idle.Add((target, Runtime.Current.Clock.FrameCount));
    }

    public void FreeIdle() => Free(Runtime.Current.Clock.FrameCount - IdleFrames);

    /// <summary>When the screen changes its size hardly any will be wanted again.</summary>
    public void FreeAllIdle() => Free(int.MaxValue);

    void Free(int oldest)
    {
        for (var i = idle.Count - 1; i >= 0; i--)
        {
            if (idle[i].Frame >= oldest)
                continue;
            idle[i].Target.Release();
            idle.RemoveAt(i);
        }
    }
}
