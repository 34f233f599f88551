using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>What is to be drawn: collected in any order, sorted by key, sent in as few calls as equal neighbours allow.</summary>
internal sealed partial class CameraDraw
{
    /// <summary>Queues from here on are drawn after the others, from far to near.</summary>
    public const int FirstTransparentQueue = 2500;

    const int TexelsPerObject = 4, TexelsPerBone = 3;

    /// <summary>Edges of a clip area that clips nothing.</summary>
    public static readonly Vector4 NoClip =
        new(float.NegativeInfinity, float.NegativeInfinity, float.PositiveInfinity, float.PositiveInfinity);

    readonly DrawList opaque = new(system.Sort);
    readonly DrawList transparent = new(system.Sort);
    readonly List<Vector4> objects = [];
    readonly List<bool> mirrored = [];
    readonly List<Vector4> texels = [];
    readonly List<Vector4> clips = [NoClip];
    DrawItem[] items = new DrawItem[64];
    int itemCount;

    /// <summary>A place in the world for draws; several may share it.</summary>
    public int AddObject(in Matrix world)
    {
        AddRows(objects, world);
        objects.Add(new Vector4(-1, 0, 0, 0));
        mirrored.Add(IsMirrored(world));
        return mirrored.Count - 1;
    }

    /// <summary>A skinned object: each vertex goes through its bones, which lead from the mesh's space into the world.</summary>
    public int AddSkin(ReadOnlySpan<Node> bones, ReadOnlySpan<Matrix> bindPoses)
    {
        var first = texels.Count;
        AddRows(objects, Matrix.Identity);
        objects.Add(new Vector4(first, 0, 0, 0));
        mirrored.Add(bones.Length > 0 && IsMirrored(bones[0].World));
        CollectionsMarshal.SetCount(texels, first + bindPoses.Length * TexelsPerBone);
        var rows = CollectionsMarshal.AsSpan(texels)[first..];
        for (var i = 0; i < bindPoses.Length; i++)
        {
            var matrix = Matrix.Transpose(i < bones.Length ? bindPoses[i] * bones[i].World : bindPoses[i]);
            MemoryMarshal.CreateReadOnlySpan(ref Unsafe.As<Matrix, Vector4>(ref matrix), TexelsPerBone).CopyTo(rows);
            rows = rows[TexelsPerBone..];
        }

        return mirrored.Count - 1;
    }

    /// <summary>Left, bottom, right and top edge in the space of the vertices.</summary>
    public short AddClip(Vector4 edges)
    {
        clips.Add(edges);
        return checked((short)(clips.Count - 1));
    }

    /// <summary>Sorting distance of something with its centre here.</summary>
    public float DistanceTo(Vector3 point) =>
        values.Position.W == 0 ? Vector3.Distance(point, Position) : Vector3.Dot(point - Position, Forward);

    public bool IsBeyondLayer(Vector3 centre, int layerBit)
    {
        if (LayerDistances == null)
            return false;
        var limit = LayerDistances[BitOperations.TrailingZeroCount(layerBit)];
        return limit > 0 && limit < (LayersAreSpheres ? Vector3.Distance(centre, Position)
            : Vector3.Dot(centre - Position, Forward));
    }

    /// <summary>Layer, then order within it, as one number that grows toward the viewer.</summary>
    public static uint SortingKey(int layer, int order) => (uint)Math.Clamp(layer, 0, 255) << 16
        | (uint)(Math.Clamp(order, short.MinValue, short.MaxValue) - short.MinValue);

    /// <summary>Adds one draw for each pass of the item's material.</summary>
    /// <param name="sorting">See <see cref="SortingKey"/>; only transparent draws follow it.</param>
    public void Add(ref DrawItem item, uint sorting, float distance)
    {
        if (Projector != null)
            (item.Material, item.Block, item.Queue, item.Stencil) = (Projector.Material, Projector.Values, null, null);
        var material = item.Material;
        var own = material is { IsAlive: true } ? material.Shader.OrNull() : null;
        var queue = item.Queue ?? material?.RenderQueue ?? 2000;
        item.IsMirrored = mirrored[item.Object];
        if (own == null || own.Passes.IsEmpty)
        {
            system.LogOnce(material == null ? "Something is drawn without a material"
                : $"Material {material.Name} has no shader that works");
            AddBroken(ref item, queue, sorting, distance);
            return;
        }

        var shader = Replacement ?? own;
        var variant = material!.Data.Variant(shader, system.Keywords);
        for (var pass = 0; pass < shader.Passes.Length; pass++)
        {
            if (Replacement != null ? !IsReplaced(shader.Passes[pass], material) : material.Data.IsHidden(shader.Passes[pass]))
                continue;
            if (IsCasting && !shader.Passes[pass].State.IsSolid && !shader.MakesShadows)
                continue;
            (item.Shader, item.Pass) = (shader, (byte)pass);
            var lights = IsCasting || shader.Passes[pass].IsSunlit ? Lights & ~item.WithoutLights : LightParts.None;
            seenLights |= lights;
            if (!shader.TryGetProgram(pass, variant, lights, out var program))
            {
                program = ProgramFromBefore(item, variant);
                if (program == null && MustWait(Source))
                    continue;
                var start = Stopwatch.GetTimestamp();
                program ??= shader.Program(system, pass, variant, lights);
                system.FirstSight.Add(start);
            }

            if (program == null)
            {
                AddBroken(ref item, queue, sorting, distance);
                return;
            }

            item.Program = program;
            Add(item, queue, sorting, distance);
        }
    }

    /// <summary>Stands in for a mesh that cannot be drawn: a box of its size.</summary>
    public void AddBroken(Bounds bounds, in Matrix world)
    {
        var box = Matrix.CreateScale(bounds.Size) * Matrix.CreateTranslation(bounds.Centre) * world;
        var item = new DrawItem
        {
            Geometry = system.Primitives[PrimitiveKind.Cube].Ready(Device)!.Part(0),
            Object = AddObject(box),
        };
        AddBroken(ref item, 2000, 0, 0);
    }

    /// <summary>Sends everything added so far to the device, in order.</summary>
    /// <param name="between">Runs after the opaque and before the transparent draws.</param>
    public void Submit(Action? between)
    {
        opaque.Sort();
        transparent.Sort();
        var boneTexels = texels.Count;
        AppendObjects(opaque);
        AppendObjects(transparent);
        if (texels.Count > Device.MaxObjectTexels)
            throw new InvalidOperationException($"one camera sees more than this device can draw: {texels.Count} texels");
        Device.SetCamera(values);
        Device.SetLights(lightValues);
        Device.SetObjects(CollectionsMarshal.AsSpan(texels));
        Draw(opaque.Entries, boneTexels);
        between?.Invoke();
        Draw(transparent.Entries, boneTexels + opaque.Entries.Length * TexelsPerObject);
    }

    void ClearItems()
    {
        opaque.Clear();
        transparent.Clear();
        objects.Clear();
        mirrored.Clear();
        texels.Clear();
        clips.RemoveRange(1, clips.Count - 1);
        Array.Clear(items, 0, itemCount);
        itemCount = 0;
    }

    /// <summary>What was on the screen does not wait: it would vanish.</summary>
    bool MustWait(int source)
    {
        if (!IsRepeated || (source >= 0 && system.Scene.WasWhole(source)) || system.FirstSight.Allows())
            return false;
        if (source >= 0)
            system.Scene.Miss(source);
        return true;
    }

    /// <summary>Lamps that come on may wait, too, and so may new shadows: meanwhile things look as before.</summary>
    ShaderProgram? ProgramFromBefore(in DrawItem item, int variant)
    {
        if (!IsRepeated || system.FirstSight.Allows())
            return null;
        return IsCasting
            ? item.Material!.Data.Caster(item.Pass)
            : item.Shader.ReadyProgram(item.Pass, variant, Lights, item.WithoutLights);
    }

    static void AddRows(List<Vector4> into, in Matrix matrix)
    {
        into.Add(new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41));
        into.Add(new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42));
        into.Add(new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43));
    }

    static bool IsMirrored(in Matrix matrix) => Vector3.Dot(
        Vector3.Cross(new Vector3(matrix.M11, matrix.M12, matrix.M13), new Vector3(matrix.M21, matrix.M22, matrix.M23)),
        new Vector3(matrix.M31, matrix.M32, matrix.M33)) < 0;

    bool IsReplaced(ShaderPass pass, Material material) => ReplacementTag.Length == 0 || pass.DrawsOnly is { } only
        && only.Tag.Equals(ReplacementTag, StringComparison.OrdinalIgnoreCase)
        && only.Value.Equals(material.GetTag(only.Tag, false), StringComparison.OrdinalIgnoreCase);

    void AddBroken(ref DrawItem item, int queue, uint sorting, float distance)
    {
        if (IsCasting)
            return;
        item.Material = system.BrokenMaterial;
        item.Shader = system.Shaders.Broken;
        item.Program = item.Shader.Program(system, 0, 0)!;
        item.Pass = 0;
        Add(item, queue, sorting, distance);
    }

    void Add(in DrawItem item, int queue, uint sorting, float distance)
    {
        if (itemCount == items.Length)
            Array.Resize(ref items, itemCount * 2);
        items[itemCount] = item;
        items[itemCount].Source = Source;
        if (IsRepeated && Source >= 0)
            system.Scene.Show(Source);
        var place = (ulong)Math.Clamp(queue, 0, 8191);
        if (queue < FirstTransparentQueue)
        {
            // Near first in steps that grow with the distance: near things hide the pixels of far ones.
            var step = (ulong)Math.Clamp((BitConverter.SingleToInt32Bits(Math.Max(distance, 0.0625f)) >> 20) - 984, 0, 255);
            opaque.Add(place << 51 | (ulong)(item.Program.Id & 0x7FFF) << 36 | (ulong)(item.Material!.Data.Id & 0xFFFF) << 20
                | (ulong)(item.Geometry.Store.Id & 0x7FF) << 9 | (item.IsMirrored ? 1ul << 8 : 0) | step, itemCount);
        }
        else
        {
            var farFirst = ~(ulong)BitConverter.SingleToUInt32Bits(Math.Max(distance, 0)) >> 4 & 0x7FFFFFF;
            transparent.Add((ulong)sorting << 40 | place << 27 | farFirst, itemCount);
        }

        itemCount++;
    }

    /// <summary>Objects lie in the order of the draws, so that equal neighbours become one draw.</summary>
    void AppendObjects(DrawList list)
    {
        var from = CollectionsMarshal.AsSpan(objects);
        var start = texels.Count;
        CollectionsMarshal.SetCount(texels, start + list.Entries.Length * TexelsPerObject);
        var to = CollectionsMarshal.AsSpan(texels)[start..];
        foreach (ref readonly var entry in list.Entries)
        {
            from.Slice(items[entry.Item].Object * TexelsPerObject, TexelsPerObject).CopyTo(to);
            to = to[TexelsPerObject..];
        }
    }

    void Draw(ReadOnlySpan<SortEntry> entries, int firstTexel)
    {
        for (var i = 0; i < entries.Length;)
        {
            ref var item = ref items[entries[i].Item];
            if (!item.Program.WasDrawn)
                item.Program = ProgramFromBefore(item, item.Material!.Data.Variant(item.Shader, system.Keywords)) ?? item.Program;
            var isNew = !item.Program.WasDrawn;
            if (isNew && MustWait(item.Source))
            {
                i++;
                continue;
            }

            // Of those who share a new program some may have to wait, and others not.
            var run = 1;
            while (!isNew && i + run < entries.Length && IsSame(item, items[entries[i + run].Item]))
                run++;

            var pass = item.Shader.Passes[item.Pass];
            item.Program.Apply(system, item.Material!.Data.Values, item.Block?.Values);
            item.Program.SetDraw(Device, firstTexel + i * TexelsPerObject, clips[item.Clip]);
            var state = IsCasting && item.IsOpen ? pass.State with { Cull = CullMode.Off } : pass.State;
            Device.SetState(state, InvertsCulling != item.IsMirrored);
            Device.SetStencil(item.Stencil ?? item.Material.Stencil ?? pass.Stencil);
            if (isNew)
                DrawNew(item);
            else
                Draw(item, run);

            // While half of it is ready, the other half asks again whether there is time.
            if (item.Program.WasDrawn)
                i += run;
        }
    }

    void Draw(in DrawItem item, int instances)
    {
        var geometry = item.Geometry;
        Device.Draw(geometry.Store.Array, geometry.Topology, geometry.FirstIndex, geometry.IndexCount, instances);
        item.Program.LastDraw = Device.DrawCount;
        if (IsCasting)
            item.Material!.Data.Caster(item.Pass) = item.Program;
    }

    /// <summary>The driver compiles first. What the next frame shows again is made ready in two halves.</summary>
    void DrawNew(in DrawItem item)
    {
        var (program, start, fillsPixels) = (item.Program, Stopwatch.GetTimestamp(), Device.FillsPixels);
        // While nobody looks, too: else the first frame that is seen again would wait for all of it.
        Device.FillsPixels |= double.IsFinite(system.FirstSight.Milliseconds);
        if (IsRepeated && !program.IsHalfReady)
        {
            Device.DrawNothing();
            program.IsHalfReady = true;
        }
        else
        {
            Draw(item, 1);
        }

        Device.FillsPixels = fillsPixels;
        system.FirstSight.Add(start);
    }

    static bool IsSame(in DrawItem a, in DrawItem b) =>
        a.Program == b.Program && ReferenceEquals(a.Material, b.Material) && a.Geometry == b.Geometry && a.Block == null
        && b.Block == null
        && a.Clip == b.Clip && a.IsMirrored == b.IsMirrored && a.IsOpen == b.IsOpen && a.Stencil == b.Stencil;
}
