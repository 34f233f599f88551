namespace Kelmo;

/// <summary>One shared template for each model.</summary>
public class TemplateFactoryManager : Singleton<TemplateFactoryManager>
{
    /// <summary>Once a frame.</summary>
    internal void Tick()
    {
    }

    /// <summary>Lets go of templates that nobody has used for so many seconds.</summary>
    internal void Sweep(float idleSeconds)
    {
    }
}
