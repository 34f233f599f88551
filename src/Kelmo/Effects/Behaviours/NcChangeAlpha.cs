namespace Kelmo;

/// <summary>Lets its object appear or fade.</summary>
public sealed class NcChangeAlpha : NcEffectBehaviour
{
    public AlphaTargetType m_TargetType;

    /// <summary>Seconds before the change.</summary>
    public float m_fDelayTime = 2;

    /// <summary>Seconds of the change.</summary>
    public float m_fChangeTime = 1;

    /// <summary>With everything below it.</summary>
    public bool m_bRecursively = true;

    public AlphaChangeMode m_ChangeMode;
    public float m_fFromAlphaValue = 1;

    /// <summary>Where the change leads, of materials too.</summary>
    public float m_fToMeshValue;

    /// <summary>An object that is not seen any more is switched off.</summary>
    public bool m_bAutoDeactive = true;

    readonly EffectColours colours = new();

    internal override float PlayTime(int level) => Math.Max(m_fDelayTime, 0) + Math.Max(m_fChangeTime, 0);

    protected override void Begin()
    {
        Amount(m_fDelayTime, nameof(m_fDelayTime));
        Amount(m_fChangeTime, nameof(m_fChangeTime));
        colours.Take(SceneObject, m_bRecursively, m_TargetType == AlphaTargetType.MeshColor);
        colours.SetAlpha(m_fFromAlphaValue, onlyLower: false);
    }

    protected override void OnFrame()
    {
        var time = ReadClock() - Math.Max(m_fDelayTime, 0);
        if (!(time >= 0))
            return;
        var part = m_fChangeTime > 0 ? Math.Min(time / m_fChangeTime, 1) : 1;
        colours.SetAlpha(float.Lerp(m_fFromAlphaValue, m_fToMeshValue, part), onlyLower: false);
        if (part == 1 && m_bAutoDeactive && m_fToMeshValue <= 0)
            SwitchObjectOff();
    }

    protected override void OnDisabled() => colours.GiveBack();
}
