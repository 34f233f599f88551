using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Says what a scene lacks although it looks as if it should have it.</summary>
internal static class SceneCheck
{
    const string MainCamera = "MainCamera";

    public static void Run(TemplateObject root, SceneShape shape, string path, NavigationMesh? ground, SourceReader sources)
    {
        var all = All(root).ToList();
        var cameras = all.Where(static part => Has(part, nameof(Camera))).ToList();
        // A scene without a camera gets no warning, and one tagged camera among several is enough.
        if (cameras.Count > 0 && cameras.TrueForAll(static camera => camera.Tag != MainCamera))
            Warn($"no camera has the tag {MainCamera}: clicks hit nobody in this scene");
        if (ground == null && all.Exists(static part => Has(part, "MeshCollider") || Has(part, "BoxCollider")))
        {
            // The causes are tested from the most basic on, so the message names the first that
            // holds; the last text is what remains when none does.
            Warn(shape.Ground.Count == 0
                ? "nothing solid is on the layer LayerGround: nobody can walk here, and no shadow falls"
                : !shape.LooksUp ? "all faces on the layer LayerGround look down: nobody can walk here"
                : SceneGround.LacksMap(shape, path, sources)
                ? $"land of two kilometres and more needs a map, {TerrainMap.Of(path)}: nobody can walk here"
                : "nobody finds room to walk on what is on the layer LayerGround");
        }

        void Warn(string message) => sources.Warn(new SourceException(path, 0, message));
    }

    static IEnumerable<TemplateObject> All(TemplateObject root) => root.Children.SelectMany(All).Prepend(root);

    static bool Has(TemplateObject target, string component) => target.Components.Exists(part => part.Type == component);
}
