namespace Kelmo.Engine;

/// <summary>Listeners of the engine as a whole: nothing that ends with a scene takes them away.</summary>
public static class EngineListeners
{
    /// <summary>Takes away those that belong to something that is over.</summary>
    public static void Remove(Predicate<Delegate> isOver)
    {
        var (rendering, canvases) = (Runtime.Current.Rendering, Runtime.Current.Canvases);
        rendering.BeforeCull = Others(rendering.BeforeCull, isOver);
        rendering.BeforeRender = Others(rendering.BeforeRender, isOver);
        rendering.AfterRender = Others(rendering.AfterRender, isOver);
        canvases.WillRender = Others(canvases.WillRender, isOver);
        canvases.PropertiesDriven = Others(canvases.PropertiesDriven, isOver);
        canvases.TextureRebuilt = Others(canvases.TextureRebuilt, isOver);
        Runtime.Current.Program.RemoveListeners(isOver);
    }

    internal static T? Others<T>(T? listeners, Predicate<Delegate> isOver) where T : Delegate =>
        (T?)Delegate.Combine(listeners?.GetInvocationList().Where(listener => !isOver(listener)).ToArray());
}
