using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What one object of an effect shows: sprites give it another shape, others change the colours of its vertices, in any
/// order. When all have given back what they took, it is as its author made it.
/// </summary>
sealed class ShownMesh
{
    static readonly ClientValue<ConditionalWeakTable<SceneObject, ShownMesh>> known = new(static () => []);

    readonly SceneObject owner;
    MeshFilter? filter;
    Mesh? authored;
    Mesh? shape;

    /// <summary>The shape as it is coloured: a copy, unless nobody else has it.</summary>
    Mesh? coloured;

    Mesh? source;
    Colour32[] colours = [];
    int painters;
    bool isPainted;
    bool isOwnShape;
    bool isOwnFilter;

    ShownMesh(SceneObject owner) => this.owner = owner;

    /// <summary>The author gave it a mesh.</summary>
    public bool IsAuthored => (IsUsed ? authored : owner.FindComponent<MeshFilter>().OrNull()?.SharedMesh) != null;

    bool IsUsed => painters > 0 || shape != null;

    public static ShownMesh Of(SceneObject owner) => known.Value.GetValue(owner, static key => new ShownMesh(key));

    /// <param name="isOwn">Nobody else shows that mesh. It may change, but has to be shown again then.</param>
    public void SetShape(Mesh? mesh, bool isOwn = false)
    {
        Begin();
        if (mesh != null && filter == null)
            (filter, isOwnFilter) = (owner.AddComponent<MeshFilter>(), true);
        if (mesh != shape)
            CleanOwnShape();
        (shape, isOwnShape) = (mesh, isOwn);
        Refresh();
    }

    /// <summary>From now on colours count, until they are given back. They begin as the author gave them.</summary>
    public void TakeColours()
    {
        Begin();
        if (painters++ == 0)
            isPainted = false;
        Refresh();
    }

    public void GiveColoursBack()
    {
        if (--painters == 0)
            CleanOwnShape();
        Refresh();
    }

    public void Fill(Colour colour)
    {
        Array.Fill(colours, (Colour32)colour);
        Paint();
    }

    public void SetAlpha(float alpha, bool onlyLower)
    {
        var value = ((Colour32)new Colour(0, 0, 0, alpha)).A;
        foreach (ref var colour in colours.AsSpan())
            colour.A = onlyLower ? Math.Min(colour.A, value) : value;
        Paint();
    }

    void Begin()
    {
        if (IsUsed)
            return;
        filter = owner.FindComponent<MeshFilter>();
        authored = filter.OrNull()?.SharedMesh;
    }

    void Refresh()
    {
        if (filter == null)
            return;
        var shown = shape.OrNull() ?? authored.OrNull();
        if (painters > 0 && shown != null)
        {
            if (source != shown)
                (source, coloured) = (shown, isOwnShape && shown == shape ? shown : (Mesh)EngineObject.Copy(shown));
            FitColours(shown);
            Paint();
            shown = coloured;
        }

        filter.SharedMesh = shown;
        if (IsUsed || !isOwnFilter)
            return;
        EngineObject.DestroyNow(filter);
        isOwnFilter = false;
    }

    /// <summary>What was painted before holds for another shape, too.</summary>
    void FitColours(Mesh shown)
    {
        var painted = isPainted && colours.Length > 0 ? colours[0] : (Colour32)Colour.White;
        if (isPainted && colours.Length == shown.VertexCount)
            return;
        if (colours.Length != shown.VertexCount)
            colours = new Colour32[shown.VertexCount];
        Array.Fill(colours, painted);
        if (!isPainted && shown.Colours is { Length: > 0 } own)
            own.CopyTo(colours, 0);
        isPainted = true;
    }

    void CleanOwnShape()
    {
        if (isOwnShape && shape != null)
            shape.Colours = [];
    }

    void Paint()
    {
        if (coloured != null && colours.Length == coloured.VertexCount)
            coloured.Colours = colours;
    }
}
