using Kelmo.Engine;

namespace Kelmo;

/// <summary>Copies of a template that one part of an effect has placed. They play again and again.</summary>
sealed class EffectCopies
{
    /// <summary>Then the oldest one begins anew.</summary>
    const int Most = 50;

    readonly List<EffectInstance> copies = [];

    /// <summary>They come to their end by themselves, and are to be seen until then whatever becomes of their maker.</summary>
    public bool EndAlone { get; set; }

    public bool HavePartsAway
    {
        get
        {
            foreach (var copy in copies)
                if (GoesOnAlone(copy) || copy.HasPartsAway)
                    return true;
            return false;
        }
    }

    static Transform Store => EffectManager.Current.ParkedRoot;

    /// <summary>Inactive and as good as new; null when there are too many already.</summary>
    public EffectInstance? Take(SceneObject template, in EffectOrigin origin)
    {
        for (var i = 0; i < copies.Count; i++)
            if (!copies[i].IsPlaying && copies[i].Origin.Template == origin.Template && PutAway(ref i) is { } ended)
                return MoveToEnd(ended);
        for (var i = 0; copies.Count >= Most && i < copies.Count; i++)
            if (PutAway(ref i) is { } oldest)
                return MoveToEnd(oldest);
        if (copies.Count >= Most)
            return null;
        var made = EffectInstance.Make(template, origin);
        copies.Add(made);
        return made;
    }

    /// <summary>Of those whose parts are still to be seen elsewhere, only these stay.</summary>
    /// <param name="exceptAlone">Those that come to their end by themselves go on.</param>
    public void PutAllAway(bool exceptAlone = false)
    {
        for (var i = 0; i < copies.Count; i++)
        {
            var copy = copies[i];
            if (exceptAlone && GoesOnAlone(copy))
                continue;
            if (copy.Node != null && copy.HasPartsAway)
                copy.LeaveParts();
            else
                PutAway(ref i);
        }
    }

    /// <summary>With whatever they have placed themselves.</summary>
    public void Hide()
    {
        copies.ForEach(static copy => copy.TellHidden());
        PutAllAway();
    }

    public void SetSpeed(float speed)
    {
        foreach (var copy in copies)
            copy.SetSpeed(speed);
    }

    public void SetPaused(bool paused)
    {
        foreach (var copy in copies)
            copy.SetPaused(paused);
    }

    /// <summary>Their maker ends.</summary>
    public void End()
    {
        foreach (var copy in copies)
            if (GoesOnAlone(copy))
                copy.SetFree();
            else if (copy.Node != null)
                copy.End();
        copies.Clear();
    }

    /// <summary>What stands on something that has ended has ended with it.</summary>
    bool GoesOnAlone(EffectInstance copy) => EndAlone && copy.IsPlaying && copy.Node.Active;

    EffectInstance MoveToEnd(EffectInstance copy)
    {
        copies.Remove(copy);
        copies.Add(copy);
        return copy;
    }

    /// <summary>Null, and the next one takes its index, when it cannot play again.</summary>
    EffectInstance? PutAway(ref int index)
    {
        var copy = copies[index];
        if (copy.Node != null && copy.HasPartsAway)
            return null;
        if (copy.Node != null && Store != null && (copy.IsPutAway || copy.PutAway()))
            return copy;
        EngineObject.Destroy(copy.Node);
        copies.RemoveAt(index--);
        return null;
    }
}
