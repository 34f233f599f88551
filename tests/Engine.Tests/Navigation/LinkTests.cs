/*
 * Checks links, which carry a way across a gap in the ground: in which direction, at what cost,
 * and when they are refused or closed. The tests enter a ground from DrawnGround, add links
 * through Add and compare the way as text or by its length. Their bodies run through engine.Run,
 * and the collection keeps them from running beside its other tests, since they share the one
 * Engine.Navigation.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class LinkTests(EngineThread engine)
{
    [Fact]
    public void A_link_joins_what_a_gap_parts() => engine.Run(() =>
    {
        DrawnGround.Enter(".....", "#####", ".....");
        Assert.Equal("Partial: 0.5 0.5, 4.5 1", There());
        // One way: There crosses by it, while Back still ends at its own edge of the gap, z 2.
        var link = Add(new(2, 0, 0.5f), new(2, 0, 2.5f), isTwoWay: false);
        Assert.Equal("Complete: 0.5 0.5, 2 0.5, 2 2.5, 4.5 2.5", There());
        Assert.Equal("Partial: 4.5 2.5, 0.5 2", Back());

        // The nearest of two counts, also the way back. A link may end beside the ground.
        Add(new(4, 0, 0.5f), new(4, 0, 1.6f), isTwoWay: true);
        // The link's end at z 1.6 lies in the gap, and the way meets the ground beside it, at z 2.
        // The first link leads the other way and is no help here.
        Assert.Equal("Complete: 4.5 2.5, 4 2, 4 0.5, 0.5 0.5", Back());
        Engine.Navigation.RemoveLink(link);
        // Removing a link a second time must leave the other one alone.
        Engine.Navigation.RemoveLink(link);
        Assert.False(link.IsValid);
        Assert.Equal("Complete: 0.5 0.5, 4 0.5, 4 2, 4.5 2.5", There());

        // What stands on its end closes it.
        var box = DrawnGround.PutBox(new(4, 0, 0.5f), new(0.2f));
        Assert.StartsWith("Partial", There());
        EngineObject.DestroyNow(box);
        Assert.StartsWith("Complete", There());

        static string There() => DrawnGround.Way(new(0.5f, 0, 0.5f), new(4.5f, 0, 2.5f));
        static string Back() => DrawnGround.Way(new(4.5f, 0, 2.5f), new(0.5f, 0, 0.5f));
    });

    [Theory]
    [InlineData(1, "Complete: 1 0.5, 1 2.5, 1 6.5")]
    [InlineData(-1, "Complete: 1 0.5, 1 2.5, 1 6.5")]
    [InlineData(5, "Complete: 1 0.5, 6 1, 6 2, 1 6.5")]
    public void A_dear_link_is_worth_a_detour(float cost, string expected) => engine.Run(() =>
    {
        DrawnGround.Enter("........", "######..", "........", "........", "........", "........", "........");
        // The link is 2 m long and 4 m remain behind it. With the cost as a factor, 5 makes 2 * 5
        // + 4 = 14, more than the 12.75 m round the wall; 1 makes 6.
        Add(new(1, 0, 0.5f), new(1, 0, 2.5f), isTwoWay: false, cost: cost);
        Assert.Equal(expected, DrawnGround.Way(new(1, 0, 0.5f), new(1, 0, 6.5f)));
    });

    /// <summary>People take it where it suits them.</summary>
    [Theory]
    [InlineData(0.3f, 0.3f)]
    [InlineData(1.1f, 3.7f)]
    [InlineData(7, 2)]
    [InlineData(9.7f, 9.7f)]
    public void A_wide_link_costs_no_detour(float x, float toX) => engine.Run(() =>
    {
        DrawnGround.Enter("..........", "##########", "..........");
        // Centred on x 5, a width of 9.8 reaches from x 0.1 to 9.9, so the places tried lie within
        // it.
        Add(new(5, 0, 0.9f), new(5, 0, 2.1f), isTwoWay: false, width: 9.8f);
        var (from, to) = (new Vector3(x, 0, 0.2f), new Vector3(toX, 0, 2.8f));

        // The jump itself goes straight over.
        var shortest = 1.2f + new Vector2(toX - x, 1.4f).Length();
        // Besides the 1.2 m jump, 0.7 m of depth remain on either side, 1.4 in all, over which the
        // sideways part can be spread. From x 1.1 to 3.7 that makes 1.2 + 2.95 = 4.15.
        Assert.InRange(DrawnGround.Length(from, to), shortest * 0.999f, shortest * 1.02f);
    });

    [Fact]
    public void Links_to_nowhere_are_refused() => engine.Run(() =>
    {
        // This has to come before Enter: there is no ground yet for the link to stand on.
        Assert.False(Add(default, new(0, 0, 1)).IsValid);
        var scene = DrawnGround.Enter("...");
        Assert.False(Add(new(0.5f, 0, 0.5f), new(0.5f, 0, 9)).IsValid);
        Assert.False(Add(new(float.NaN, 0, 0.5f), new(0.5f, 0, 0.5f)).IsValid);
        Assert.False(Add(new(0.5f, 0, 0.5f), new(2.5f, 0, 0.5f), width: float.PositiveInfinity).IsValid);
        Assert.False(default(NavigationLinkHandle).IsValid);
        // A huge width is accepted as long as it is finite, and the way below must come out as if
        // the link were not there.
        var link = Add(new(0.5f, 0, 0.5f), new(0.5f, 0, 0.5f), width: 1e30f);
        Assert.True(link.IsValid);
        Assert.Equal("Complete: 0.5 0.5, 2.5 0.5", DrawnGround.Way(new(0.5f, 0, 0.5f), new(2.5f, 0, 0.5f)));
        // A link ends with the ground it stands on.
        EngineObject.DestroyNow(scene);
        Assert.False(link.IsValid);
    });

    static NavigationLinkHandle Add(Vector3 start, Vector3 end, bool isTwoWay = false, float width = 0, float cost = 1) =>
        Engine.Navigation.AddLink(new NavigationLink(start, end, width, isTwoWay, cost));
}
