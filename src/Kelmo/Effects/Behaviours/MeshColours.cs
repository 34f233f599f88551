/*
 * Lends out a recolourable copy of a filter's mesh and counts its users. The first Take swaps the
 * copy in with its authored colours, later ones join it, and the last GiveBack puts the shared
 * mesh back. Fill and SetAlpha edit one array and hand it whole to the copy, so users build on
 * each other's changes.
 */
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The colours of one mesh of an effect. While somebody changes them, the object shows a mesh of its own; all who do so
/// share that.
/// </summary>
sealed class MeshColours
{
    static readonly ClientValue<ConditionalWeakTable<MeshFilter, MeshColours>> known = new(static () => []);

    readonly MeshFilter filter;
    Mesh? own;
    Mesh? coloured;
    Colour32[] colours = [];
    int users;

    MeshColours(MeshFilter filter) => this.filter = filter;

    /// <summary>Null without a mesh. To be given back.</summary>
    public static MeshColours? Take(MeshFilter filter)
    {
        var taken = known.Value.GetValue(filter, static key => new MeshColours(key));
        return taken.TryShow() ? taken : null;
    }

    public void GiveBack()
    {
        // Each successful Take needs exactly one GiveBack; the filter may be destroyed by then.
        if (--users == 0 && filter != null)
            filter.SharedMesh = own;
    }

    public void Fill(Colour colour)
    {
        Array.Fill(colours, (Colour32)colour);
        coloured!.Colours = colours;
    }

    public void SetAlpha(float alpha, bool onlyLower)
    {
        var value = ((Colour32)new Colour(0, 0, 0, alpha)).A;
        // With onlyLower and a value of 128, an alpha of 100 stays while 255 drops to 128.
        foreach (ref var colour in colours.AsSpan())
            colour.A = onlyLower ? Math.Min(colour.A, value) : value;
        coloured!.Colours = colours;
    }

    bool TryShow()
    {
        if (users == 0)
        {
            var shown = filter.SharedMesh;
            if (shown == null)
                return false;
            // The copy outlasts its users; only another mesh or its destruction calls for a new
            // one.
            if (own != shown || coloured == null)
                (own, coloured) = (shown, (Mesh)EngineObject.Copy(shown));
            Reset(shown);
            filter.SharedMesh = coloured;
        }

        users++;
        return true;
    }

    void Reset(Mesh shown)
    {
        if (colours.Length != shown.VertexCount)
            colours = new Colour32[shown.VertexCount];
        // White remains where the mesh brings no colours.
        Array.Fill(colours, (Colour32)Colour.White);
        if (shown.Colours is { Length: > 0 } authored)
            authored.CopyTo(colours, 0);
        coloured!.Colours = colours;
    }
}
