using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Keeps an object turning, as on a potter's wheel.</summary>
public sealed class ModelRotateHelp : ScriptComponent
{
    /// <summary>Degrees in a frame, however long that takes.</summary>
    public float mRotateSpeed = 2;

    public bool mSwitch = true;

    public void SetRotateSpeed(float speed) => mRotateSpeed = speed;

    public void SetSwitch(bool on) => mSwitch = on;

    protected override void OnFrame()
    {
        if (mSwitch)
            Transform.Rotate(Vector3.UnitY, mRotateSpeed, Space.Self);
    }
}
