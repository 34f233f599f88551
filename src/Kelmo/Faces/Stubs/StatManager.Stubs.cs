namespace Kelmo;

public partial class StatManager
{
    /// <summary>Nothing sets what this and the next one compare.</summary>
    public float GetDeltaA() => 0;

    public float GetDeltaB() => 0;

    /// <summary>Each report measures anew, so there is nothing to keep; the same goes for the next one.</summary>
    public void SampleLuaMemory()
    {
    }

    public void SampleScriptPackCount(float unused)
    {
    }

    public void NoOpA()
    {
    }

    public void NoOpB()
    {
    }

    public void NoOpC()
    {
    }
}
