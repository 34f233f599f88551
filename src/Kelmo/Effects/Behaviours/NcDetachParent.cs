using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The object leaves its parent and only follows it, so that it can still be seen for a while when that is gone. An effect
/// plays again only when all such parts are back.
/// </summary>
public sealed class NcDetachParent : NcEffectBehaviour
{
    public bool m_bFollowParentTransform = true;

    /// <summary>Else the object begins to fade at once.</summary>
    public bool m_bParentHideToStartDestroy = true;

    /// <summary>Seconds in which it fades.</summary>
    public float m_fSmoothDestroyTime = 2;

    public bool m_bDisableEmit = true;
    public bool m_bSmoothHide = true;

    /// <summary>The colours of its meshes fade instead of those of its materials.</summary>
    public bool m_bMeshFilterOnlySmoothHide;

    readonly EffectFade fade = new();

    /// <summary>Stands where the parent stands, for the object to move in it as if it had never left.</summary>
    Transform? standIn;
    Transform? home;

    /// <summary>What has placed the object, when that is a copy.</summary>
    Transform? maker;
    bool isAway;
    bool isLeft;
    int index;

    /// <summary>Its place before anything moved it: there it begins again.</summary>
    (Vector3 Position, Quaternion Rotation, Vector3 Scale)? start;

    internal override bool IsAway => isAway && SceneObject.OwnActive;

    /// <summary>What it follows; null when that is gone.</summary>
    internal Transform? Home => home.OrNull();

    /// <summary>Copies that stay behind end with whoever made them.</summary>
    bool IsOwnerShown => !isLeft && (maker != null && home == EffectTree.OutsideOf(SceneObject) ? maker : home) is { } owner
        && owner != null && owner.SceneObject.Active;

    internal override float PlayTime(int level) => m_bParentHideToStartDestroy ? 0 : Math.Max(m_fSmoothDestroyTime, 0);

    internal override void OnMade(EffectInstance effect) => index = Transform.GetSiblingIndex();

    internal override void OnPlaced(SceneObject owner)
    {
        if (Effect?.Node == SceneObject)
            maker = owner.Transform;
    }

    /// <summary>Parts that left come back in any order; here they are asked in their own.</summary>
    internal override void OnPutAway()
    {
        (isAway, isLeft, start) = (false, false, null);
        if (home != null && Transform.Parent == home)
            Transform.SetSiblingIndex(index);
    }

    /// <summary>
    /// Whatever has ended it, nobody looks for it out there. When its effect has ended before, it waits there to begin again.
    /// </summary>
    internal override void OnSwitchedOff()
    {
        if (!isAway)
            return;
        if (home == null)
        {
            Destroy(SceneObject);
            return;
        }

        GoHome();
        if (PlaysAgain && maker == null && !IsOwnerShown)
            SceneObject.SetActive(true);
    }

    /// <summary>To be called by what moves the object as soon as it begins, which may be before this.</summary>
    internal void NoteStart() => start ??= (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale);

    /// <summary>For copies: whoever made them needs them no more.</summary>
    internal void Leave() => isLeft = true;

    protected override void Begin()
    {
        if (isAway || Transform.Parent is not { } parent)
            return;
        if (SceneObject.FindComponent<NcDetachParent>() != this)
        {
            Complain("its object leaves only once");
            return;
        }

        NoteStart();
        (home, isAway) = (parent, true);
        if (standIn == null)
            (standIn = new SceneObject("Place of a part").Transform).SetParent(EffectTree.OutsideOf(SceneObject));
        Follow(parent);
        Transform.SetParent(standIn, keepWorld: false);
    }

    /// <summary>
    /// Late, when the parent has moved; not in the frame in which it begins, since others on the object have yet to begin.
    /// </summary>
    protected override void OnLate()
    {
        var time = ReadClock();
        if (!isAway || time == 0)
            return;
        if (fade.IsRunning && m_bParentHideToStartDestroy && maker == null && IsOwnerShown)
        {
            // The effect plays again. Copies are made anew.
            GoHome();
            SceneObject.SetActive(true);
            return;
        }

        if (m_bFollowParentTransform && home != null)
            Follow(home);
        if (!fade.IsRunning && (!m_bParentHideToStartDestroy || !IsOwnerShown))
            fade.Begin(this, time, Amount(m_fSmoothDestroyTime, nameof(m_fSmoothDestroyTime)), m_bDisableEmit, m_bSmoothHide,
                m_bMeshFilterOnlySmoothHide);
        if (fade.IsRunning && !fade.Continue(time))
            EndObject();
    }

    protected override void OnDisabled()
    {
        fade.End();
        if (!isAway)
            start = null;
    }

    /// <summary>Something else may have ended it, or its scene.</summary>
    protected override void OnDestroyed()
    {
        isAway = false;
        Destroy(standIn.OrNull()?.SceneObject);
    }

    void Follow(Transform parent)
    {
        standIn!.SetPositionAndRotation(parent.Position, parent.Rotation);
        standIn.LocalScale = parent.LossyScale;
    }

    void GoHome()
    {
        SceneObject.SetActive(false);
        Transform.SetParent(home, keepWorld: false);
        isAway = false;
        (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale) = start!.Value;
        start = null;
    }
}
