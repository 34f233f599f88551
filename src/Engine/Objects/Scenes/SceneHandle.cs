namespace Kelmo.Engine;

/// <summary>Stands for one loaded scene. The default value is no scene.</summary>
public readonly record struct SceneHandle(int Id);
