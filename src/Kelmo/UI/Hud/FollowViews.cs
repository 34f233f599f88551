using Kelmo.Engine;

namespace Kelmo;

/// <summary>One view for each pair of cameras that followers use in a frame.</summary>
sealed class FollowViews
{
    readonly List<FollowView> views = [];

    public static FollowViews Current => ClientParts.Of<FollowViews>();

    public FollowView Of(Camera world, Camera ui, int frame)
    {
        foreach (var view in views)
            if (view.IsOf(world, ui, frame))
                return view;
        return Take(world, ui, frame);
    }

    /// <summary>In place of one of an earlier frame.</summary>
    FollowView Take(Camera world, Camera ui, int frame)
    {
        var free = views.Find(view => view.Frame != frame);
        if (free == null)
            views.Add(free = new FollowView());
        free.Take(world, ui, frame);
        return free;
    }
}
