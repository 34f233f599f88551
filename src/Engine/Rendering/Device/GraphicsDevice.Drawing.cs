/*
 * Turns the engine's draw settings into OpenGL state and issues indexed draws. SetState and
 * SetStencil compare what is wanted with what state and stencil remember of the driver, send the
 * differences, and store the wanted values last, because the helpers still compare with the old
 * ones. ApplyAll sends its settings without comparing, to bring memory and driver into step.
 * Program, state and stencil must be set before Draw, which binds the vertices itself.
 */
using Silk.NET.OpenGL;

namespace Kelmo.Engine;

internal sealed unsafe partial class GraphicsDevice
{
    DrawState state;
    /// <summary>
    /// Kept apart from state, because it depends on the target as well as on the pass.
    /// </summary>
    bool shadesSamples;
    StencilState stencil;
    bool invertsCulling;

    /// <summary>Draw calls since the start.</summary>
    public long DrawCount { get; private set; }

    /// <summary>
    /// The inverted culling and the target are not part of DrawState, so culling and sample shading
    /// are settled before the early return: an equal state may still need them changed.
    /// </summary>
    public void SetState(in DrawState wanted, bool invertCulling)
    {
        if (state.Cull != wanted.Cull || invertsCulling != invertCulling)
        {
            // Stored first, since SetCulling reads it to choose the face.
            invertsCulling = invertCulling;
            SetCulling(wanted.Cull);
        }

        SetSampleShading(wanted.IsCutout && target.Face == ManySamples);
        if (state == wanted)
            return;
        if (state.Depth != wanted.Depth)
            gl.DepthFunc((DepthFunction)Compare(wanted.Depth));
        SetDepthWrite(wanted.WritesDepth);
        if (state.Blend != wanted.Blend)
            SetBlend(wanted.Blend);
        SetColourMask(wanted.Mask);
        if (state.DepthOffset != wanted.DepthOffset)
            SetDepthOffset(wanted.DepthOffset);
        state = wanted;
    }

    public void SetStencil(in StencilState wanted)
    {
        if (stencil == wanted)
            return;
        if (stencil.IsOff != wanted.IsOff)
        {
            if (wanted.IsOff)
                gl.Disable(EnableCap.StencilTest);
            else
                gl.Enable(EnableCap.StencilTest);
        }

        gl.StencilFunc((StencilFunction)Compare(wanted.Compare), wanted.Reference, wanted.ReadMask);
        gl.StencilOp(Operation(wanted.Fail), Operation(wanted.DepthFail), Operation(wanted.Pass));
        // Must come before stencil is replaced: it compares with the old mask and would otherwise
        // send nothing.
        SetStencilWriteMask(wanted.WriteMask);
        stencil = wanted;
    }

    public void Draw(GpuHandle vertices, Topology topology, int firstIndex, int indexCount, int instances)
    {
        BindVertexArray(vertices.Id);
        var kind = topology switch
        {
            Topology.Lines => PrimitiveType.Lines,
            Topology.Points => PrimitiveType.Points,
            _ => PrimitiveType.Triangles,
        };
        // With an index buffer bound, the pointer is an offset in bytes: first index 6 gives 24.
        var start = (void*)(firstIndex * sizeof(uint));
        // Counted before the check, so the count does not depend on whether pixels are filled.
        DrawCount++;
        if (!FillsPixels)
            return;
        if (instances == 1)
            gl.DrawElements(kind, (uint)indexCount, DrawElementsType.UnsignedInt, start);
        else
            gl.DrawElementsInstanced(kind, (uint)indexCount, DrawElementsType.UnsignedInt, start, (uint)instances);
    }

    /// <summary>
    /// The software rasteriser compiles what colours the pixels when a draw begins, and what moves the vertices when it comes
    /// to the first of them, which takes as long. This draw has none.
    /// </summary>
    public void DrawNothing()
    {
        if (!FillsPixels)
            return;
        BindVertexArray(nothing);
        gl.Enable(EnableCap.PrimitiveRestart);
        // The one index equals the restart index, so no triangle begins. Null is offset 0 in the
        // bound index buffer.
        gl.DrawElements(PrimitiveType.Triangles, 1, DrawElementsType.UnsignedInt, null);
        gl.Disable(EnableCap.PrimitiveRestart);
    }

    /// <summary>
    /// Gives the general enum, because the same constants serve the depth test and, after another
    /// cast, the stencil test.
    /// </summary>
    static GLEnum Compare(CompareMode mode) => mode switch
    {
        CompareMode.Never => GLEnum.Never,
        CompareMode.Less => GLEnum.Less,
        CompareMode.Equal => GLEnum.Equal,
        CompareMode.LessEqual => GLEnum.Lequal,
        CompareMode.Greater => GLEnum.Greater,
        CompareMode.NotEqual => GLEnum.Notequal,
        CompareMode.GreaterEqual => GLEnum.Gequal,
        _ => GLEnum.Always,
    };

    /// <summary>
    /// Incr and Decr stop at the ends of the range instead of wrapping: 255 in eight bits stays
    /// 255.
    /// </summary>
    static StencilOp Operation(StencilOperation operation) => operation switch
    {
        StencilOperation.Zero => StencilOp.Zero,
        StencilOperation.Replace => StencilOp.Replace,
        StencilOperation.Increase => StencilOp.Incr,
        StencilOperation.Decrease => StencilOp.Decr,
        StencilOperation.Invert => StencilOp.Invert,
        _ => StencilOp.Keep,
    };

    static BlendingFactor Factor(BlendFactor factor) => factor switch
    {
        BlendFactor.Zero => BlendingFactor.Zero,
        BlendFactor.SourceColour => BlendingFactor.SrcColor,
        BlendFactor.OneMinusSourceColour => BlendingFactor.OneMinusSrcColor,
        BlendFactor.SourceAlpha => BlendingFactor.SrcAlpha,
        BlendFactor.OneMinusSourceAlpha => BlendingFactor.OneMinusSrcAlpha,
        BlendFactor.TargetColour => BlendingFactor.DstColor,
        BlendFactor.OneMinusTargetColour => BlendingFactor.OneMinusDstColor,
        BlendFactor.TargetAlpha => BlendingFactor.DstAlpha,
        BlendFactor.OneMinusTargetAlpha => BlendingFactor.OneMinusDstAlpha,
        _ => BlendingFactor.One,
    };

    /// <summary>
    /// Calls the driver directly for the depth and stencil masks: state and stencil hold the wanted
    /// values by then, so SetDepthWrite and SetStencilWriteMask would find no difference and send
    /// nothing.
    /// </summary>
    void ApplyAll(in DrawState wanted)
    {
        state = wanted;
        SetCulling(wanted.Cull);
        gl.DepthFunc((DepthFunction)Compare(wanted.Depth));
        gl.DepthMask(wanted.WritesDepth);
        SetBlend(wanted.Blend);
        gl.ColorMask(true, true, true, true);
        SetDepthOffset(wanted.DepthOffset);
        stencil = new StencilState(CompareMode.Always, 0);
        gl.Disable(EnableCap.StencilTest);
        gl.StencilMask(stencil.WriteMask);
    }

    void SetCulling(CullMode mode)
    {
        if (mode == CullMode.Off)
        {
            gl.Disable(EnableCap.CullFace);
            return;
        }

        gl.Enable(EnableCap.CullFace);
        // Reads as (mode == Back) != invertsCulling. Back culls back faces, or front faces when
        // inverted, which suits geometry whose winding is reversed; Front does the opposite.
        gl.CullFace(mode == CullMode.Back != invertsCulling ? TriangleFace.Back : TriangleFace.Front);
    }

    void SetBlend(in BlendState blend)
    {
        // Source times one plus target times zero is the plain source, so blending can be switched
        // off. Factors and equation stay behind in the driver, and are sent again with the next
        // real blend.
        if (blend == BlendState.Off)
        {
            gl.Disable(EnableCap.Blend);
            return;
        }

        gl.Enable(EnableCap.Blend);
        gl.BlendFuncSeparate(
            Factor(blend.Source), Factor(blend.Target), Factor(blend.SourceAlpha), Factor(blend.TargetAlpha));
        gl.BlendEquation(blend.Operation switch
        {
            BlendOperation.Subtract => BlendEquationModeEXT.FuncSubtract,
            BlendOperation.ReverseSubtract => BlendEquationModeEXT.FuncReverseSubtract,
            BlendOperation.Min => BlendEquationModeEXT.Min,
            BlendOperation.Max => BlendEquationModeEXT.Max,
            _ => BlendEquationModeEXT.FuncAdd,
        });
    }

    /// <summary>
    /// Updates state itself, so a call from outside SetState keeps the memory true. SetColourMask
    /// does the same.
    /// </summary>
    void SetDepthWrite(bool writes)
    {
        if (state.WritesDepth == writes)
            return;
        state = state with { WritesDepth = writes };
        gl.DepthMask(writes);
    }

    void SetColourMask(ColourMask mask)
    {
        if (state.Mask == mask)
            return;
        state = state with { Mask = mask };
        gl.ColorMask((mask & ColourMask.Red) != 0, (mask & ColourMask.Green) != 0,
            (mask & ColourMask.Blue) != 0, (mask & ColourMask.Alpha) != 0);
    }

    void SetStencilWriteMask(byte mask)
    {
        if (stencil.WriteMask == mask)
            return;
        stencil = stencil with { WriteMask = mask };
        gl.StencilMask(mask);
    }

    /// <summary>Usually a pixel of a triangle is shaded once, for all samples that it covers.</summary>
    void SetSampleShading(bool isOn)
    {
        // Without support the flag stays false, and cutouts are shaded like everything else.
        if (shadesSamples == isOn || !canShadeSamples)
            return;
        shadesSamples = isOn;
        if (!isOn)
        {
            gl.Disable(EnableCap.SampleShading);
            return;
        }

        gl.Enable(EnableCap.SampleShading);
        gl.MinSampleShading(1);
    }

    /// <summary>
    /// The number serves as slope factor and as constant units, so steep triangles move further.
    /// Negative values lower the depth.
    /// </summary>
    void SetDepthOffset(float offset)
    {
        if (offset == 0)
        {
            gl.Disable(EnableCap.PolygonOffsetFill);
            return;
        }

        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(offset, offset);
    }
}
