using Kelmo.Engine;

namespace Kelmo;

/// <summary>A mark of customer service. None is shown: it accepts everything and is always ready.</summary>
public class ServiceStub : Singleton<ServiceStub>
{
    public Colour Colour { get; set; }

    public bool IsReady => true;

    public string Text => "";

    public void StartUp()
    {
    }

    public void SetPosition(float x, float y)
    {
    }

    public void SetText(string text)
    {
    }

    public void SetFlag(bool value)
    {
    }
}
