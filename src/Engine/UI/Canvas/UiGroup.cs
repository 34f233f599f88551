/*
 * Holds opacity and input settings for a branch of the tree and reports changes to those who
 * depend on them. What alters the picture marks the canvas below the rect through MarkDrawing;
 * what alters reaction goes to the components of the branch through TellChanged. Switching the
 * group on or off, or ignoring parents, does both.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Opacity and reaction of everything on the object and below it.</summary>
public sealed class UiGroup : SwitchableComponent, ILocationFilter
{
    [Stored("Alpha")]
    float alpha = 1;

    [Stored("Interactable")]
    bool interactable = true;

    [Stored("BlocksRayCasts")]
    bool blocksRayCasts = true;

    [Stored("IgnoreParents")]
    bool ignoreParents;

    public bool IsLocationValid(Vector2 screenPoint, Camera? camera) => blocksRayCasts;

    public float Alpha
    {
        get => alpha;
        set
        {
            if (alpha == value)
                return;
            alpha = value;
            MarkDrawing();
        }
    }

    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value)
                return;
            interactable = value;
            TellChanged();
        }
    }

    public bool BlocksRayCasts
    {
        get => blocksRayCasts;
        // IsLocationValid reads the field at each call, so nobody has to be told.
        set => blocksRayCasts = value;
    }

    /// <summary>Groups further up do not count.</summary>
    public bool IgnoreParents
    {
        get => ignoreParents;
        set
        {
            if (ignoreParents == value)
                return;
            ignoreParents = value;
            MarkDrawing();
            TellChanged();
        }
    }

    private protected override void OnActivated()
    {
        MarkDrawing();
        TellChanged();
    }

    private protected override void OnDeactivated()
    {
        MarkDrawing();
        TellChanged();
    }

    /// <summary>
    /// The rect holds the link to its group, so the group enters itself there on being attached.
    /// </summary>
    private protected override void OnAttached() =>
        ((UiRect)SceneObject.AddComponent(typeof(UiRect))).Group = this;

    private protected override void OnEnd()
    {
        base.OnEnd();
        // Another group may have taken the place meanwhile; its link must stay.
        if (Owner?.Node.Rect is { } rect && ReferenceEquals(rect.Group, this))
            rect.Group = null;
    }

    void MarkDrawing()
    {
        // A rect that is in no canvas has no drawing to mark.
        if (Owner?.Node.Rect is { } rect)
            rect.Canvas?.MarkBelow(rect);
    }

    void TellChanged()
    {
        if (Owner is { } owner)
            UiHierarchy.Tell(owner.Node, static component => component.OnGroupChanged());
    }
}
