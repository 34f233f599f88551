using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Copies of meshes without hard edges: where several vertices meet, all face the same way. They can grow without tearing.
/// </summary>
sealed class RoundedMeshes
{
    readonly ConditionalWeakTable<Mesh, Mesh> copies = [];

    /// <summary>Made once for each mesh, and gone with it.</summary>
    public static Mesh Of(Mesh mesh) => ClientParts.Of<RoundedMeshes>().copies.GetValue(mesh, Round);

    static Mesh Round(Mesh mesh)
    {
        var copy = (Mesh)EngineObject.Copy(mesh);
        var (places, normals) = (copy.Vertices, copy.Normals);
        var sums = new Dictionary<Vector3, Vector3>();
        for (var i = 0; i < normals.Length; i++)
            sums[places[i]] = sums.GetValueOrDefault(places[i]) + normals[i];
        copy.Normals = Array.ConvertAll(places, place => Maths.SafeNormalize(sums.GetValueOrDefault(place)));
        return copy;
    }
}
