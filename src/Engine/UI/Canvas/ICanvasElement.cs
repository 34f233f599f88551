namespace Kelmo.Engine;

/// <summary>Something that can wait in the canvas queues and is rebuilt there, stage by stage.</summary>
public interface ICanvasElement
{
    void Rebuild(CanvasStage stage);

    void LayoutComplete();

    void GraphicUpdateComplete();

    Transform Transform { get; }

    bool IsDestroyed();
}
