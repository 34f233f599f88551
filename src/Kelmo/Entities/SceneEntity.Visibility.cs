using Kelmo.Engine;

namespace Kelmo;

// What is seen of the model, and values of its renderer that need no materials of its own.
public partial class SceneEntity
{
    /// <summary>Shaders whose name holds it show a mark, from 0, none, to 1.</summary>
    const string MarkedShader = "Marked";

    static readonly int MarkId = Shader.PropertyId("_Mark");

    PropertyBlock? block;
    Colour? tint;
    float mark;
    float markDuration;
    float markElapsed;
    bool isHidden;

    public void SetHidden(bool hidden)
    {
        if (model.IsEmpty)
        {
            Warn("without a model it cannot be hidden");
            return;
        }

        if (hidden == isHidden)
            return;
        isHidden = hidden;
        ApplyHidden();

        // A model without main renderer is switched off whole; effects beside it stay.
        if (!hidden || MainRenderer != null)
            SetEffectsHidden(hidden);
    }

    /// <summary>Of the parts that can be hidden alone.</summary>
    public void SetSkinnedRenderersHidden(bool hidden)
    {
        foreach (var renderer in model.TaggedSkinnedRenderers)
            (renderer.Enabled, isReusable) = (!hidden, false);
    }

    /// <summary>Switches everything else below the model off, also what holds the object.</summary>
    public void ShowOnlyChild(string name)
    {
        if (model.Root is not { } root)
            return;
        isReusable = false;
        ShowOnly(name, root);
    }

    public void SetUpdateWhenOffscreen(bool on)
    {
        if (NeedsSkin() is { } renderer)
            renderer.UpdateWhenOffscreen = on;
    }

    /// <summary>The number of bones that move a vertex; 0 leaves it to the quality level.</summary>
    public void SetSkinQuality(int quality)
    {
        if (NeedsSkin() is { } renderer)
            renderer.BonesPerVertex = quality;
    }

    /// <summary>
    /// Thins a skinned model out, where possible without materials of its own; others as <see cref="SetAlpha(float)"/>.
    /// </summary>
    public void SetAlphaByPropertyBlock(float alpha)
    {
        if (SkinnedRenderer is { SharedMaterials: [var only] } renderer && only != null)
        {
            var untouched = ownMaterials == null ? only : sharedMaterials![0];
            tint = untouched.GetColour(ShaderRegistry.ColorId) with { A = alpha };
            if (ownMaterials == null)
            {
                ApplyBlock(renderer);
                return;
            }
        }

        SetAlpha(alpha);
    }

    /// <summary>Lets the mark of a monster grow, in seconds; 0 takes it away.</summary>
    public void SetTimedShaderFloat(float duration)
    {
        (markElapsed, markDuration) = (0, MathF.Max(duration, 0));
        if (markDuration == 0)
            SetMark(0);
        else if (kind == EntityKind.Monster && SkinnedRenderer == null)
            Warn("its model has no skin to mark");
    }

    public void SetLayer(int layer)
    {
        if (NeedsModel())
            model.SetLayer(layer);
    }

    public void SetLayerSkippingMarked(int layer)
    {
        if (NeedsModel())
            model.SetLayerSkippingMarked(layer);
    }

    /// <summary>Null for a class that does not exist.</summary>
    /// <param name="recreate">Takes a new one when there is one already, which is switched on otherwise.</param>
    public Component? AddComponentByName(string typeName, bool recreate)
    {
        if (!NeedsModel())
            return null;
        var type = ComponentType.TypeNamed(typeName) ?? ComponentType.TypeNamed("Kelmo." + typeName);
        if (type == null)
            return null;
        isReusable = false;
        var present = model.Node!.FindComponent(type);
        if (present != null && !recreate)
        {
            if (present is SwitchableComponent switchable)
                switchable.Enabled = true;
            return present;
        }

        EngineObject.Destroy(present);
        return model.Node.AddComponent(type);
    }

    /// <summary>What hangs below a part that is off needs no change; it may belong to others.</summary>
    static void ShowOnly(string name, Transform parent)
    {
        for (var i = 0; i < parent.ChildCount; i++)
        {
            var child = parent.GetChild(i);
            if (child.Name == name)
                ShowOnly(name, child);
            else
                child.SceneObject.SetActive(false);
        }
    }

    void ApplyHidden()
    {
        if (MainRenderer is { } renderer)
            renderer.Enabled = !isHidden;
        else
            model.SetActive(!isHidden);
    }

    SkinnedMeshRenderer? NeedsSkin()
    {
        if (SkinnedRenderer is not { } renderer)
        {
            Warn("its model has no skin");
            return null;
        }

        isReusable = false;
        return renderer;
    }

    void UpdateMark()
    {
        if (markDuration <= 0)
            return;
        markElapsed += GameClock.FrameTime;
        SetMark(MathF.Min(markElapsed / markDuration, 1));
        if (markElapsed > markDuration)
            markDuration = 0;
    }

    void SetMark(float value)
    {
        if (kind != EntityKind.Monster || mark == value
            || SkinnedRenderer is not { SharedMaterials: [{ Shader: { } shader }] } renderer
            || !shader.Name.Contains(MarkedShader, StringComparison.Ordinal))
            return;
        mark = value;
        ApplyBlock(renderer);
    }

    /// <summary>The tint would cover that of the entity's own materials.</summary>
    void ApplyBlock(Renderer renderer)
    {
        if (tint == null && mark == 0 && block == null)
            return;
        block ??= new PropertyBlock();
        block.Clear();
        if (tint is { } colour && ownMaterials == null)
            block.SetColour(ShaderRegistry.ColorId, colour);
        if (mark > 0)
            block.SetFloat(MarkId, mark);
        renderer.SetPropertyBlock(block);
    }

    /// <summary>The model looks again as it did when it was new.</summary>
    void ReleaseLooks()
    {
        RestoreMaterials();
        (tint, mark, markDuration) = (null, 0, 0);
        if (MainRenderer is { } renderer)
        {
            ApplyBlock(renderer);
            renderer.Enabled = true;
        }

        (sharedMaterials, ownMaterials, isHidden) = (null, null, false);
    }
}
