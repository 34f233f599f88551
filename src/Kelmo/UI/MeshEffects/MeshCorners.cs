using Kelmo;
using Kelmo.Engine;

namespace UILib;

static class MeshCorners
{
    /// <summary>Changes a mesh as a list of triangles whose corners are not shared.</summary>
    public static void ChangeCorners(this VertexStream stream, float by, Action<List<UiVertex>, float> change)
    {
        var corners = UIListPool<UiVertex>.Get();
        stream.CopyTriangles(corners);
        change(corners, by);
        stream.Clear();
        stream.AddTriangles(corners);
        UIListPool<UiVertex>.Release(corners);
    }
}
