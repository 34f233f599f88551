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
    Transform? home;
    bool isAway;
    int index = -1;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale;

    internal override bool IsAway => isAway;

    bool IsHomeShown => home != null && home.SceneObject.Active;

    /// <summary>Parts that left come back in any order; here they are asked in their own.</summary>
    internal override void OnPutAway()
    {
        if (index >= 0 && Transform.Parent == home)
            Transform.SetSiblingIndex(index);
        index = -1;
    }

    protected override void Begin()
    {
        if (isAway || Transform.Parent is not { } parent)
            return;
        (home, isAway, index) = (parent, true, Transform.GetSiblingIndex());
        (position, rotation, scale) = (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale);
        Transform.SetParent(EffectTree.Outside);
    }

    /// <summary>Late, when the parent has moved.</summary>
    protected override void OnLate()
    {
        var time = ReadClock();
        if (!isAway)
            return;
        if (fade.IsRunning && m_bParentHideToStartDestroy && IsHomeShown)
        {
            // The effect plays again.
            GoHome();
            SceneObject.SetActive(true);
            return;
        }

        if (m_bFollowParentTransform && home != null)
            Follow(home);
        if (!fade.IsRunning && (!m_bParentHideToStartDestroy || !IsHomeShown))
            fade.Begin(this, time, Amount(m_fSmoothDestroyTime, nameof(m_fSmoothDestroyTime)), m_bDisableEmit, m_bSmoothHide,
                m_bMeshFilterOnlySmoothHide);
        if (fade.IsRunning && !fade.Continue(time))
            Finish();
    }

    protected override void OnDisabled() => fade.End();

    /// <summary>Something else may have ended it, or its scene.</summary>
    protected override void OnDestroyed() => isAway = false;

    void Follow(Transform parent)
    {
        Transform.SetPositionAndRotation(parent.PointToWorld(position), parent.Rotation * rotation);
        Transform.LocalScale = parent.LossyScale * scale;
    }

    void Finish()
    {
        if (Effect == null || home == null)
        {
            Destroy(SceneObject);
            return;
        }

        var playsAgain = !IsHomeShown;
        GoHome();
        SceneObject.SetActive(playsAgain);
    }

    void GoHome()
    {
        SceneObject.SetActive(false);
        Transform.SetParent(home, keepWorld: false);
        isAway = false;
        (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale) = (position, rotation, scale);
    }
}
