using Kelmo.Engine;

namespace Kelmo;

/// <summary>Hides an entity, and shows it again with the same parts switched on and off.</summary>
sealed class EntityVisibility : EntityPart
{
    /// <summary>What is not seen only because the entity is hidden.</summary>
    readonly List<Renderer> hidden = [];

    public bool IsHidden { get; private set; }

    public void SetHidden(bool hide)
    {
        if (hide == IsHidden)
            return;
        IsHidden = hide;
        if (hide)
            Hide();
        else if (Model.MainRenderer == null)
            Model.SetActive(true);
        else
            SwitchOnAgain();
        Entity.Tell(static (part, isHidden) => part.OnHidden(isHidden), hide);
    }

    /// <summary>Of the parts that can be hidden alone.</summary>
    public void SetTaggedHidden(bool hide)
    {
        foreach (var renderer in Model.TaggedSkinnedRenderers)
        {
            renderer.Enabled = !hide && !IsHidden;
            hidden.Remove(renderer);
            if (IsHidden && !hide)
                hidden.Add(renderer);
        }
    }

    public override void OnModelShown()
    {
        if (IsHidden)
            Hide();
    }

    public override void OnModelLeaves() => SwitchOnAgain();

    /// <summary>A model without main renderer is switched off whole.</summary>
    void Hide()
    {
        if (Model.MainRenderer == null)
        {
            Model.SetActive(false);
            return;
        }

        foreach (var part in Model.OwnRenderers)
        {
            // Scripts may go on switching its hats meanwhile.
            if (Model.IsDetail(part))
                part.IsLeftOut = true;
            else if (part.Enabled)
                part.Enabled = false;
            else
                continue;
            hidden.Add(part);
        }
    }

    void SwitchOnAgain()
    {
        foreach (var renderer in hidden)
        {
            if (renderer == null)
                continue;
            if (renderer.IsLeftOut)
                renderer.IsLeftOut = false;
            else
                renderer.Enabled = true;
        }

        hidden.Clear();
    }
}
