/*
 * Holds the materials, property blocks and sorting of a drawn component, and turns them into draw
 * items. Activation takes a slot in the render scene and deactivation gives it back; visibility is
 * looked up by that slot. Drawing enters through IDrawn.Emit, which may leave out a shadow
 * picture, goes on to the virtual Emit that subclasses override, and from there can reach the
 * protected Emit, which adds an item per material. Subclasses with a mesh should get their bounds
 * from BoundsOf, because it also notes the shape version that HasNewShape compares.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Base of everything on a scene object that cameras draw with materials.</summary>
public class Renderer : Component, IDrawn
{
    const int LongestList = 64;

    /// <summary>
    /// Indexed by material. It grows only as far as the highest index set, with null where a
    /// material has no block of its own.
    /// </summary>
    readonly List<PropertyBlock?> partBlocks = [];
    Material?[] materials = [];
    /// <summary>
    /// True once the list counts as this renderer's own, so that TakeOwnMaterials does not copy it
    /// again.
    /// </summary>
    bool ownsMaterials;
    bool enabled = true;
    PropertyBlock? block;
    /// <summary>
    /// -1 while the renderer is not in the render scene.
    /// </summary>
    int slot = -1;
    /// <summary>
    /// Version of the mesh at the last call of BoundsOf; a different one now means that the bounds
    /// are out of date.
    /// </summary>
    int shapeVersion;

    /// <summary>In the world.</summary>
    public Bounds Bounds => WorldBounds;

    /// <summary>Some camera saw it in the last frame.</summary>
    public bool IsVisible => slot >= 0 && Scene.IsSeen(slot);

    /// <summary>
    /// StaticJoining.Join sets this mark; the drawing code in this class does not read it.
    /// </summary>
    public bool IsStaticBatched { get; internal set; }

    public Matrix4x4 WorldToLocalMatrix => Transform.WorldToLocalMatrix;

    public Matrix4x4 LocalToWorldMatrix => Transform.LocalToWorldMatrix;

    [Stored]
    public bool Enabled
    {
        get => enabled;
        set
        {
            // Refresh runs only on a real change. IsSwitchedOn joins this value with IsLeftOut, so
            // both setters end in it.
            if (enabled == value)
                return;
            enabled = value;
            Refresh();
        }
    }

    /// <summary>Not drawn for now, whether it is switched on or not.</summary>
    internal bool IsLeftOut
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Refresh();
        }
    }

    /// <summary>It is the picture of a shadow, and throws none.</summary>
    internal bool IsShadow { get; set; }

    /// <summary>0 casts no shadow, 1 does, 2 also from the back of open surfaces, 3 shows nothing but its shadow.</summary>
    [Stored]
    public int ShadowCasting { get; set; } = 1;

    [Stored]
    public bool ReceiveShadows { get; set; } = true;

    public int MotionVectors { get; set; }

    public int LightProbes { get; set; }

    public int ReflectionProbes { get; set; }

    public uint LayerMask { get; set; } = 1;

    public int Priority { get; set; }

    /// <summary>Unknown names stand for the default layer.</summary>
    public string SortingLayerName
    {
        get => SortingLayers.Name(SortingLayerId);
        set => SortingLayerId = SortingLayers.Id(value);
    }

    [Stored]
    public int SortingLayerId { get; set; }

    [Stored]
    public int SortingOrder { get; set; }

    public bool AllowOcclusionWhenDynamic { get; set; } = true;

    public SceneObject? ProxyVolume { get; set; }

    public Transform? ProbeAnchor { get; set; }

    public int LightmapIndex { get; set; } = -1;

    public int RealtimeLightmapIndex { get; set; } = -1;

    public Vector4 LightmapScaleOffset { get; set; } = new(1, 1, 0, 0);

    public Vector4 RealtimeLightmapScaleOffset { get; set; } = new(1, 1, 0, 0);

    /// <summary>Copies for this renderer alone, made when they are first asked for.</summary>
    public Material[] Materials
    {
        get
        {
            // Copying comes first, so the array holds this renderer's own materials. The array
            // itself is a fresh one: replacing an entry in it changes nothing here until it is
            // assigned back.
            TakeOwnMaterials();
            return SharedMaterials;
        }
        set
        {
            SharedMaterials = value;
            // Must come after the assignment above, whose setter resets the flag to false.
            ownsMaterials = true;
        }
    }

    public Material? Material
    {
        get
        {
            TakeOwnMaterials();
            return SharedMaterial;
        }
        set
        {
            SharedMaterial = value;
            // Set last for the same reason as in Materials: SharedMaterial clears it.
            ownsMaterials = true;
        }
    }

    public Material? SharedMaterial
    {
        get => materials.Length > 0 ? materials[0] : null;
        set
        {
            // An empty list grows to one entry. A longer one keeps its other entries, as only the
            // first is replaced.
            if (materials.Length == 0)
                materials = new Material?[1];
            materials[0] = value;
            ownsMaterials = false;
        }
    }

    /// <summary>Assigning the shared list gives up copies made before.</summary>
    [Stored("Materials")]
    public Material[] SharedMaterials
    {
        // Entries can be null despite the type; the exclamation mark only silences the compiler.
        get => [.. materials!];
        set
        {
            materials = [.. value];
            ownsMaterials = false;
        }
    }

    int IDrawn.Slot => slot;

    /// <summary>
    /// False without a mesh. After a change it stays true until BoundsOf runs again and takes over
    /// the new version.
    /// </summary>
    bool IDrawn.HasNewShape => Mesh is { } mesh && mesh.ShapeVersion != shapeVersion;

    bool IDrawn.MovesByItself => MovesByItself;

    /// <summary>
    /// One bit for the layer: layer 3 gives 8.
    /// </summary>
    int IDrawn.LayerBits => 1 << SceneObject.Layer;

    internal override bool IsSwitchedOn => enabled && !IsLeftOut;

    /// <summary>The bounds follow more than the renderer's own object.</summary>
    private protected virtual bool MovesByItself => false;

    /// <summary>A solid surface that projectors reach.</summary>
    internal virtual bool TakesProjections => false;

    /// <summary>What the bounds come from, when that is a mesh.</summary>
    private protected virtual Mesh? Mesh => null;

    /// <summary>
    /// A point at the object's position, for renderers that do not override it.
    /// </summary>
    private protected virtual Bounds WorldBounds => new(Transform.Position, Vector3.Zero);

    private protected Material? FirstMaterial => materials.Length > 0 ? materials[0] : null;

    private protected uint Sorting => CameraDraw.SortingKey(SortingLayerId, SortingOrder);

    static RenderScene Scene => Runtime.Current.Rendering.Scene;

    /// <summary>
    /// Null entries that only fill gaps in the list do not count.
    /// </summary>
    public bool HasPropertyBlock() => block != null || partBlocks.Exists(static part => part != null);

    /// <summary>Stores a copy; none or an empty one takes it away.</summary>
    public void SetPropertyBlock(PropertyBlock? values) => block = Stored(block, values);

    /// <summary>For one material only, whose values then win over those of the whole renderer.</summary>
    public void SetPropertyBlock(PropertyBlock? values, int material)
    {
        // Both checks come before the loop, so a wrong index cannot make the list grow. With an
        // empty list, index 2 adds three nulls and then fills the last.
        ArgumentOutOfRangeException.ThrowIfNegative(material);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(material, LongestList);
        while (partBlocks.Count <= material)
            partBlocks.Add(null);
        partBlocks[material] = Stored(partBlocks[material], values);
    }

    public void GetPropertyBlock(PropertyBlock into) => Read(block, into);

    public void GetPropertyBlock(PropertyBlock into, int material) =>
        Read((uint)material < (uint)partBlocks.Count ? partBlocks[material] : null, into);

    public void GetMaterials(List<Material> into)
    {
        TakeOwnMaterials();
        GetSharedMaterials(into);
    }

    public void GetSharedMaterials(List<Material> into)
    {
        into.Clear();
        into.AddRange(materials!);
    }

    /// <summary>
    /// Leaves the list empty: no probes are reported.
    /// </summary>
    public void GetClosestProbes(List<ProbeBlend> into) => into.Clear();

    void IDrawn.Emit(CameraDraw draw, int slotNumber)
    {
        // A shadow picture is left out only while the camera draws with a replacement that makes
        // shadows; without a replacement it is drawn.
        if (!IsShadow || draw.Replacement is not { MakesShadows: true })
            Emit(draw, slotNumber);
    }

    void IDrawn.OnSeen(bool isSeen)
    {
        if (isSeen)
            CameraCallbacks.Visible(SceneObject);
        else
            CameraCallbacks.Invisible(SceneObject);
    }

    /// <summary>Hands over what a camera is to draw.</summary>
    internal virtual void Emit(CameraDraw draw, int slotNumber)
    {
    }

    /// <summary>One draw for each part. Materials beyond the last part draw that again, over itself.</summary>
    private protected void Emit(CameraDraw draw, Mesh mesh, int place)
    {
        // With 3, only passes that cast shadows get the mesh.
        if (ShadowCasting == 3 && !draw.IsCasting)
            return;
        // A mesh that is not ready is handed over as broken, by its bounds and the object's
        // matrix, and no part is drawn.
        if (mesh.Ready(draw.Device) is not { } upload)
        {
            draw.AddBroken(mesh.Bounds, SceneObject.Node.World);
            return;
        }

        // Measured once from the centre of the whole renderer, so its parts share one sorting
        // distance.
        var distance = draw.DistanceTo(Bounds.Centre);
        // Materials set the count. Three materials on two parts draw parts 0, 1 and 1; one
        // material on three parts draws only part 0. Without materials part 0 is still added once,
        // with a null material.
        for (var i = 0; i < Math.Max(materials.Length, 1); i++)
        {
            var part = upload.Part(Math.Min(i, mesh.PartCount - 1));
            if (part.IndexCount == 0)
                continue;
            var item = new DrawItem
            {
                Geometry = part,
                Material = i < materials.Length ? materials[i] : null,
                Block = BlockOf(i),
                Object = place,
                WithoutLights = ReceiveShadows ? LightParts.None : LightParts.Shadows,
                IsOpen = ShadowCasting == 2,
            };
            draw.Add(ref item, Sorting, distance);
        }
    }

    private protected Bounds BoundsOf(Mesh? mesh, in Matrix world)
    {
        if (mesh == null)
            return new Bounds(world.Translation, Vector3.Zero);
        // Noted together with the bounds, so that HasNewShape turns false once they are up to
        // date.
        shapeVersion = mesh.ShapeVersion;
        return mesh.Bounds.Transformed(world);
    }

    /// <summary>
    /// The material's own block replaces the general one as a whole; the two are not merged here.
    /// </summary>
    private protected PropertyBlock? BlockOf(int material) =>
        material < partBlocks.Count && partBlocks[material] is { } own ? own : block;

    private protected override void OnActivated()
    {
        slot = Scene.Add(this);
        SceneObject.Node.Watch(MoveWatch.Renderer);
    }

    private protected override void OnDeactivated()
    {
        // Read before the slot is given up, as IsVisible is false once slot is -1. A renderer that
        // was seen then still gets its Invisible call.
        var wasVisible = IsVisible;
        Scene.Remove(slot);
        slot = -1;
        if (wasVisible)
            CameraCallbacks.Invisible(SceneObject);
    }

    /// <summary>
    /// Copies into the block already held, or into a new one, so the caller may go on using its
    /// own. Null or empty values return null, which drops the block.
    /// </summary>
    static PropertyBlock? Stored(PropertyBlock? present, PropertyBlock? values)
    {
        if (values == null || values.IsEmpty)
            return null;
        present ??= new PropertyBlock();
        present.Values.CopyFrom(values.Values);
        return present;
    }

    static void Read(PropertyBlock? present, PropertyBlock into)
    {
        if (present == null)
            into.Clear();
        else
            into.Values.CopyFrom(present.Values);
    }

    /// <summary>
    /// Swaps living materials for copies, once until a shared assignment clears the flag. Null and
    /// destroyed entries stay as they are, and a material listed twice becomes two separate copies.
    /// </summary>
    void TakeOwnMaterials()
    {
        if (ownsMaterials)
            return;
        ownsMaterials = true;
        for (var i = 0; i < materials.Length; i++)
            if (materials[i] is { IsAlive: true } shared)
                materials[i] = new Material(shared);
    }
}
