using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Counts and measures what the client holds. Sums go over all loaded objects of a kind: each figure costs a walk.
/// </summary>
public partial class StatManager
{
    static readonly Type[] AssetTypes =
    [
        typeof(SceneObject), typeof(Mesh), typeof(Material), typeof(Texture), typeof(Animation), typeof(AudioClip),
        typeof(AnimationClip),
    ];

    static readonly ClientValue<StatManager> shared = new(static () => new StatManager(AssetTypes));

    readonly Type[] trackedTypes;

    /// <summary>An object of its own, which tracks no types.</summary>
    public StatManager() : this([])
    {
    }

    StatManager(Type[] trackedTypes) => this.trackedTypes = trackedTypes;

    public static StatManager Current => shared.Value;

    /// <summary>As <see cref="CountMeshGeometry"/> found it last.</summary>
    internal (int Meshes, int Vertices, int Triangles, int SkinnedTriangles) Geometry { get; private set; }

    /// <summary>Megabytes, like all amounts that do not say otherwise.</summary>
    public float GetJavaMemory() => AndroidBridge.GetNativeMegabytes1();

    public float GetManagedHeapSize() => GC.GetTotalMemory(forceFullCollection: false) / 1_024_000;

    public int GetMeshCount() => Count<Mesh>();

    public float GetMeshMemory() => Megabytes<Mesh>();

    public int GetMaterialCount() => Count<Material>();

    public float GetMaterialMemory() => Megabytes<Material>();

    public int GetSceneObjectCount() => Count<SceneObject>();

    /// <summary>Of the kinds that a scene consists of.</summary>
    public int GetTrackedObjectCount() => trackedTypes.Sum(static type => Resources.FindAll(type).Length);

    public int GetObjectCount() => Count<EngineObject>();

    public float GetFontMemory() => ObjectMemory.SizeOfAll<Font>() / 1e6f;

    public float GetParticleSystemMemory() => ObjectMemory.SizeOfAll<ParticleSystem>() / 1e6f;

    public int GetParticleCount() => ParticleSystem.TotalCount;

    /// <summary>Kilobytes.</summary>
    public int GetLuaMemory() => (int)((ScriptHost.Current?.State.UsedMemory ?? 0) >> 10);

    public float GetShaderMemory() => Megabytes<Shader>();

    public float GetAnimationClipMemory() => Megabytes<AnimationClip>();

    public int GetDeviceMemoryUsage() => PlatformInfo.Current.GetMemoryUsage();

    /// <summary>Kilobytes.</summary>
    public float GetAudioMemory() => ObjectMemory.SizeOfAll<AudioClip>() / 1024f;

    /// <summary>For the overlay: what all meshes in scenes and templates consist of, each user of one for itself.</summary>
    public void CountMeshGeometry()
    {
        int meshes = 0, vertices = 0, triangles = 0, skinnedTriangles = 0;
        foreach (MeshFilter filter in Resources.FindAll(typeof(MeshFilter)))
            triangles += Add(filter.SharedMesh);
        foreach (SkinnedMeshRenderer skin in Resources.FindAll(typeof(SkinnedMeshRenderer)))
            skinnedTriangles += Add(skin.SharedMesh);
        Geometry = (meshes, vertices, triangles, skinnedTriangles);

        int Add(Mesh? mesh)
        {
            meshes++;
            if (mesh == null)
                return 0;
            vertices += mesh.VertexCount;
            return mesh.IndexCount / 3;
        }
    }

    internal float GetTextureMemory() => Megabytes<Texture>();

    static int Count<T>() where T : EngineObject => Resources.FindAll(typeof(T)).Length;

    static float Megabytes<T>() where T : EngineObject => ObjectMemory.SizeOfAll<T>() / 1000f / 1024;
}
