using System.Numerics;

namespace Kelmo.Engine;

/// <summary>What cameras can see: one slot for each renderer, with what culling needs and nothing else.</summary>
internal sealed class RenderScene
{
    struct Slot
    {
        public Vector3 Centre;
        public int LayerBit;
        public Vector3 Extents;
        public int SeenInFrame;
    }

    readonly Action<Node> refresh;
    readonly List<int> free = [];
    readonly List<int> moving = [];
    Slot[] slots = [];
    IDrawn?[] owners = [];
    bool[] wasSeen = [];
    int count;
    int shapeChanges;

    /// <summary>Since which frame the screen has shown all of a slot, and the last in which it did.</summary>
    (int Since, int Last)[] shown = [];

    /// <summary>Begins late enough that 0 is long ago.</summary>
    int frame = 2;

    public RenderScene() => refresh = Refresh;

    public int Add(IDrawn owner)
    {
        int slot;
        if (free.Count > 0)
        {
            slot = free[^1];
            free.RemoveAt(free.Count - 1);
        }
        else
        {
            slot = count++;
            if (slot == slots.Length)
            {
                var room = Math.Max(64, slot * 2);
                Array.Resize(ref slots, room);
                Array.Resize(ref owners, room);
                Array.Resize(ref wasSeen, room);
                Array.Resize(ref shown, room);
            }
        }

        owners[slot] = owner;
        slots[slot] = default;
        (wasSeen[slot], shown[slot]) = (false, default);
        Refresh(slot);
        if (owner.MovesByItself)
            moving.Add(slot);
        return slot;
    }

    public void Remove(int slot)
    {
        owners[slot] = null;
        slots[slot].LayerBit = 0;
        free.Add(slot);
        moving.Remove(slot);
    }

    /// <summary>Bounds or layer of one slot have changed without a move.</summary>
    public void Refresh(int slot)
    {
        var owner = owners[slot]!;
        var bounds = owner.Bounds;
        slots[slot].Centre = bounds.Centre;
        slots[slot].Extents = bounds.Extents;
        slots[slot].LayerBit = owner.LayerBits;
    }

    /// <summary>Takes in every move since the last call.</summary>
    public void Refresh()
    {
        Runtime.Current.Moves.Drain(MoveWatch.Renderer, refresh);
        foreach (var slot in moving)
            Refresh(slot);
        if (shapeChanges == Mesh.ShapeChanges)
            return;
        shapeChanges = Mesh.ShapeChanges;
        for (var slot = 0; slot < count; slot++)
            if (owners[slot] is { HasNewShape: true })
                Refresh(slot);
    }

    /// <summary>Lets everything inside the camera's view hand over its draws.</summary>
    public void Collect(CameraDraw draw)
    {
        var frustum = draw.Frustum;
        var mask = draw.CullingMask;
        for (var i = 0; i < count; i++)
        {
            ref var slot = ref slots[i];
            if ((slot.LayerBit & mask) == 0 || !frustum.Sees(slot.Centre, slot.Extents)
                || draw.IsBeyondLayer(slot.Centre, slot.LayerBit))
                continue;
            slot.SeenInFrame = frame;
            draw.Source = i;
            Emit(draw, i);
        }
    }

    /// <summary>Lets meshes that the camera sees hand over their draws again when they reach into a projector's box.</summary>
    public void CollectAgain(CameraDraw draw, in Frustum box, int mask)
    {
        mask &= draw.CullingMask;
        draw.Source = -1;
        for (var i = 0; i < count; i++)
        {
            ref readonly var slot = ref slots[i];
            if ((slot.LayerBit & mask) != 0 && box.Sees(slot.Centre, slot.Extents) && draw.Frustum.Sees(slot.Centre, slot.Extents)
                && !draw.IsBeyondLayer(slot.Centre, slot.LayerBit) && owners[i] is Renderer { TakesProjections: true })
                Emit(draw, i);
        }
    }

    /// <summary>Lets meshes inside the sun's view hand over what casts shadows.</summary>
    /// <param name="isNear">Shadows in the picture may belong to bodies beside it, which must go on moving: they count as seen.</param>
    public void CollectCasters(CameraDraw draw, bool isNear)
    {
        draw.Source = -1;
        for (var i = 0; i < count; i++)
        {
            ref var slot = ref slots[i];
            if ((slot.LayerBit & draw.CullingMask) == 0 || !draw.Frustum.Sees(slot.Centre, slot.Extents)
                || draw.IsBeyondLayer(slot.Centre, slot.LayerBit)
                || owners[i] is not (MeshRenderer { ShadowCasting: not 0 } or SkinnedMeshRenderer { ShadowCasting: not 0 }))
                continue;
            if (isNear)
                slot.SeenInFrame = frame;
            Emit(draw, i);
        }
    }

    public bool IsSeen(int slot) => wasSeen[slot];

    /// <summary>The screen shows some of it in this frame.</summary>
    public void Show(int slot)
    {
        ref var frames = ref shown[slot];
        if (frames.Last < frame - 1)
            frames.Since = frame;
        frames.Last = frame;
    }

    /// <summary>Some of it is missing on the screen in this frame.</summary>
    public void Miss(int slot) => shown[slot] = (frame + 1, frame);

    /// <summary>The screen showed all of it in the last frame.</summary>
    public bool WasWhole(int slot) => shown[slot].Since < frame && shown[slot].Last >= frame - 1;

    /// <summary>After the cameras of a frame: tells what came into view and what left it.</summary>
    public void ReportSeen()
    {
        for (var i = 0; i < count; i++)
        {
            var isSeen = slots[i].SeenInFrame == frame;
            if (isSeen == wasSeen[i] || owners[i] is not { } owner)
                continue;
            wasSeen[i] = isSeen;
            owner.OnSeen(isSeen);
        }

        frame++;
    }

    /// <summary>One that fails is logged; the others are drawn.</summary>
    void Emit(CameraDraw draw, int slot)
    {
        try
        {
            owners[slot]!.Emit(draw, slot);
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, owners[slot]);
        }
    }

    void Refresh(Node node)
    {
        _ = node.World;
        foreach (var part in node.Owner.Parts)
            if (part is IDrawn { Slot: >= 0 } drawn)
                Refresh(drawn.Slot);
    }
}
