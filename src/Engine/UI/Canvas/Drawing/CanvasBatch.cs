namespace Kelmo.Engine;

/// <summary>Graphics of a canvas that are drawn at once.</summary>
internal record struct CanvasBatch(CanvasLook Look, int FirstIndex, int IndexCount);
