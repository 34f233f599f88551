/*
 * Feeds one linked GPU program with the values it reads. The constructor sorts the program's
 * uniforms once into texture slots, value slots and the two that change per draw. Apply then
 * selects the program, binds its textures and writes the value slots if a version number has
 * moved; SetDraw follows it for each draw. Values are sought in the block, then the material, then
 * the shader's defaults or the globals. The linked program holds the uniform values and may serve
 * several instances, so its User field tells whether the values remembered here still stand.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>One pass of a shader under one set of keywords, ready to draw. Looks its values up at every use.</summary>
internal sealed class ShaderProgram
{
    /// <summary>
    /// How a uniform gets its value: under its own name, as scale and offset of a texture, or
    /// worked out from the size of a texture.
    /// </summary>
    enum Source : byte
    {
        Value,
        ScaleOffset,
        TexelSize,
    }

    /// <param name="IsOwn">The shader lists the property; others are read from the global values.</param>
    /// <param name="Texture">The texture that scale, offset or size belongs to.</param>
    readonly record struct Slot(Uniform Uniform, int Id, Source Source, bool IsOwn, int Texture, int Unit, string DefaultTexture);

    static int lastId;

    readonly LinkedProgram linked;
    readonly Slot[] slots;
    readonly Slot[] textureSlots;
    readonly PropertyValues defaults;
    /// <summary>
    /// Stays -1 if the program does not read the uniform, and SetDraw then leaves it out.
    /// </summary>
    readonly int firstLocation = -1;
    readonly int clipLocation = -1;
    readonly bool readsGlobals;
    readonly bool readsSizes;
    (long Material, long Block, long Globals, int Sizes) applied;
    int first = -1;
    /// <summary>
    /// NaN is unequal to everything, itself included, so the first comparison in SetDraw is sure to
    /// write. The -1 of the field above serves the same end.
    /// </summary>
    Vector4 clip = new(float.NaN);
    /// <summary>
    /// Scratch space of Whole, which grows when needed and is used again for every padded array.
    /// </summary>
    byte[] filled = [];

    public ShaderProgram(LinkedProgram linked, IReadOnlyList<ShaderProperty> properties, PropertyValues defaults)
    {
        this.linked = linked;
        this.defaults = defaults;
        var found = new List<Slot>();
        var unit = 0;
        foreach (var uniform in linked.Uniforms)
        {
            // These two change from draw to draw. Kept out of the slots, they can be written
            // without touching the material's values.
            if (uniform.Name == "_First")
                firstLocation = uniform.Location;
            else if (uniform.Name == "_ClipArea")
                clipLocation = uniform.Location;
            else
                found.Add(SlotOf(uniform, properties, ref unit));
        }

        textureSlots = found.Where(slot => slot.Unit >= 0).ToArray();
        slots = found.Where(slot => slot.Unit < 0).ToArray();
        // Globals take part in the version check only if something is read from them; otherwise
        // each change of a global would cause needless writes here.
        readsGlobals = found.Exists(slot => !slot.IsOwn);
        readsSizes = found.Exists(slot => slot.Source == Source.TexelSize);
    }

    /// <summary>The driver has compiled what colours the pixels.</summary>
    public bool IsHalfReady { get; set; }

    /// <summary>The driver has compiled it.</summary>
    public bool WasDrawn => LastDraw > 0;

    /// <summary>Number of the device's draw call; 0 for none.</summary>
    public long LastDraw { get; set; }

    /// <summary>Groups draws of one program when they are sorted.</summary>
    public int Id { get; } = ++lastId;

    /// <summary>Makes this the program of the next draws, with the present values.</summary>
    public void Apply(RenderSystem system, PropertyValues material, PropertyValues? block)
    {
        var device = system.Device;
        device.Use(linked);
        // Comes before the early return, because texture units belong to the device: draws of
        // other programs may have bound something else there, even if no value has changed.
        BindTextures(system, material, block);
        var wanted = (material.Version, block?.Version ?? 0, readsGlobals ? system.Globals.Version : 0,
            readsSizes ? Texture.SizeChanges : 0);
        // Both must hold: no other instance has written into the linked program since, and no
        // store that counts has a new version.
        if (linked.User == this && applied == wanted)
            return;
        if (linked.User != this)
        {
            // Another instance wrote last, so what is remembered of the object index and clip area
            // is void. Samplers are told their units here, once per change of user, as a unit
            // stays fixed for a slot.
            linked.User = this;
            first = -1;
            clip = new Vector4(float.NaN);
            foreach (var slot in textureSlots)
                device.SetUniform(slot.Uniform.Location, slot.Unit);
        }

        applied = wanted;
        foreach (ref readonly var slot in slots.AsSpan())
            Write(system, slot, material, block);
    }

    /// <summary>What changes from draw to draw: the first object in the object buffer and the clip area.</summary>
    public void SetDraw(GraphicsDevice device, int firstTexel, Vector4 clipArea)
    {
        if (firstLocation >= 0 && first != firstTexel)
        {
            first = firstTexel;
            device.SetUniform(firstLocation, firstTexel);
        }

        if (clipLocation >= 0 && clip != clipArea)
        {
            clip = clipArea;
            device.SetUniform(clipLocation, UniformKind.Vector4, clipArea);
        }
    }

    /// <summary>
    /// A uniform with one of the two suffixes belongs to the texture named before it, and it counts
    /// as the shader's own if that texture is listed. Id stands for the full name, under which a
    /// scale and offset are stored; Texture stands for the name without suffix. For a plain uniform
    /// the two are equal.
    /// </summary>
    static Slot SlotOf(Uniform uniform, IReadOnlyList<ShaderProperty> properties, ref int unit)
    {
        var (name, source) = (uniform.Name, Source.Value);
        if (name.EndsWith(PropertyIds.ScaleOffsetSuffix, StringComparison.Ordinal))
            (name, source) = (name[..^PropertyIds.ScaleOffsetSuffix.Length], Source.ScaleOffset);
        else if (name.EndsWith(PropertyIds.TexelSizeSuffix, StringComparison.Ordinal))
            (name, source) = (name[..^PropertyIds.TexelSizeSuffix.Length], Source.TexelSize);
        var property = properties.FirstOrDefault(known => known.Name == name);
        var isTexture = uniform.Kind is UniformKind.Texture or UniformKind.Cube;
        // Units run from 0 to TextureUnits - 1, so reaching the limit means that none is left for
        // this texture.
        if (isTexture && unit == GraphicsDevice.TextureUnits)
            throw new ShaderException($"more than {GraphicsDevice.TextureUnits} textures");
        return new Slot(
            uniform, PropertyIds.Of(uniform.Name), source, property != null, PropertyIds.Of(name),
            isTexture ? unit++ : -1, property?.DefaultTexture ?? "white");
    }

    static bool TryFind(PropertyValues? store, int id, out PropertyValue value)
    {
        if (store != null)
        {
            // Find answers with a null reference if the id is missing; that must be tested before
            // the value is copied.
            ref readonly var found = ref store.Find(id);
            if (!Unsafe.IsNullRef(in found))
            {
                value = found;
                return true;
            }
        }

        value = default;
        return false;
    }

    /// <summary>
    /// The block wins over the material. A property the shader lists ends at its defaults and is
    /// never taken from the globals, even if one bears the same name.
    /// </summary>
    bool TryFind(RenderSystem system, in Slot slot, int id, PropertyValues material, PropertyValues? block,
        out PropertyValue value) =>
        TryFind(block, id, out value)
        || TryFind(material, id, out value)
        || TryFind(slot.IsOwn ? defaults : system.Globals, id, out value);

    void BindTextures(RenderSystem system, PropertyValues material, PropertyValues? block)
    {
        foreach (ref readonly var slot in textureSlots.AsSpan())
        {
            // The result may be ignored: if nothing is found, the value has no reference, and the
            // slot's default name goes along for that case.
            TryFind(system, slot, slot.Id, material, block, out var value);
            var isCube = slot.Uniform.Kind == UniformKind.Cube;
            var texture = system.Textures.Usable(value.Reference as Texture, slot.DefaultTexture, isCube);
            // OpenGL leaves it undefined what a shader reads from a texture it is drawing into, so
            // another takes its place for this draw.
            if (texture.IsTarget(system.Device))
                texture = system.Textures.Usable(null, "none", isCube);
            system.Device.BindTexture(slot.Unit, texture.Ready(system.Device), isCube);
        }
    }

    void Write(RenderSystem system, in Slot slot, PropertyValues material, PropertyValues? block)
    {
        var device = system.Device;
        var (uniform, location) = (slot.Uniform, slot.Uniform.Location);
        if (slot.Source == Source.TexelSize)
        {
            TryFind(system, slot, slot.Texture, material, block, out var texture);
            var shown = system.Textures.Usable(texture.Reference as Texture, slot.DefaultTexture, isCube: false);
            // A texture of 256 x 128 gives 1/256, 1/128, 256, 128. A size can change without any
            // store changing, which is why Apply also watches Texture.SizeChanges.
            device.SetUniform(location, uniform.Kind,
                new Vector4(1f / shown.Width, 1f / shown.Height, shown.Width, shown.Height));
            return;
        }

        // Without a stored value a texture is neither scaled nor shifted, and everything else
        // starts from zeros.
        if (!TryFind(system, slot, slot.Id, material, block, out var value))
            value = PropertyValue.Of(slot.Source == Source.ScaleOffset ? new Vector4(1, 1, 0, 0) : default);
        switch (uniform.Kind)
        {
            case UniformKind.Matrix:
                device.SetUniform(location, Whole(
                    value.Reference is Matrix[] matrices ? (ReadOnlySpan<Matrix>)matrices : [Matrix.Identity], uniform.Count));
                break;
            // An array in the shader or in the store takes this path. A single value given to an
            // array fills its first element and leaves the others zero; an array given to a single
            // uniform lends it its first element.
            case UniformKind.Vector4 when uniform.Count > 1 || value.Reference is Vector4[]:
                device.SetUniform(location, Whole(
                    value.Reference is Vector4[] vectors ? (ReadOnlySpan<Vector4>)vectors : [value.Vector], uniform.Count));
                break;
            case UniformKind.Number when uniform.Count > 1 || value.Reference is float[]:
                device.SetUniform(location, Whole(
                    value.Reference is float[] numbers ? (ReadOnlySpan<float>)numbers : [value.Vector.X], uniform.Count));
                break;
            default:
                device.SetUniform(location, uniform.Kind, value.Vector);
                break;
        }
    }

    /// <summary>As many as the shader reads, with zeros at the end: the program still holds what another material wrote.</summary>
    ReadOnlySpan<T> Whole<T>(ReadOnlySpan<T> values, int count) where T : unmanaged
    {
        // Too many values are cut. With 3 vectors for an array of 8, the scratch space needs 8 *
        // 16 = 128 bytes; elements 0 to 2 are copied and 3 to 7 cleared, as they may hold
        // leftovers of an earlier call. The result points into that space and is good only until
        // the next call.
        if (values.Length >= count)
            return values[..count];
        var size = count * Unsafe.SizeOf<T>();
        if (filled.Length < size)
            filled = new byte[size];
        var whole = MemoryMarshal.Cast<byte, T>(filled.AsSpan(0, size));
        values.CopyTo(whole);
        whole[values.Length..].Clear();
        return whole;
    }
}
