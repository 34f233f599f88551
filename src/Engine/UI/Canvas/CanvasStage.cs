namespace Kelmo.Engine;

/// <summary>The steps in which a canvas brings its elements up to date.</summary>
public enum CanvasStage
{
    PreLayout = 0,
    Layout = 1,
    PostLayout = 2,
    PreRender = 3,
    LatePreRender = 4,
}
