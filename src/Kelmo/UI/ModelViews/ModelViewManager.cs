using System.Numerics;

namespace Kelmo;

/// <summary>Makes views of entities, each in a place of its own below the scene, and remembers those that are open.</summary>
public class ModelViewManager : Singleton<ModelViewManager>
{
    /// <summary>Further down, numbers are too coarse for the place of a mouth.</summary>
    const float Highest = -2000, Lowest = -20_000, Step = -60;

    readonly List<ModelView> views = [];
    float height = Highest;

    public ModelViewManager() => NamedMethodInvoker.Current.Register(typeof(ModelView), nameof(ModelView.Remove));

    /// <summary>None for an entity whose model is not there yet. The entity leaves the scene.</summary>
    /// <param name="width">In units of the UI, like the height.</param>
    /// <param name="fieldOfView">From the lower to the upper edge, in degrees.</param>
    /// <param name="copyModel">Has no effect: a view always shows the entity itself.</param>
    /// <param name="transparentBackground">Else it is black.</param>
    /// <param name="materialKeyword">Gives the view the shape of a picture of the game, see <see cref="ModelView"/>.</param>
    public ModelView? Create(
        SceneEntity? entity, int width, int height, float fieldOfView, bool copyModel, bool transparentBackground = true,
        bool materialKeyword = false)
    {
        if (!GraphicsQuality.Current.mSupportsRenderTextures)
        {
            ClientLog.Warning("This device cannot show models in panels");
            return null;
        }

        if (entity?.GetModelNode() == null)
            return null;
        var place = NextPlace();
        var view = new ModelView(
            entity, place, width, height, fieldOfView, copyModel, transparentBackground, materialKeyword);
        views.Add(view);
        return view;
    }

    /// <summary>Ends a view that this manager has made; others stay.</summary>
    public void Remove(ModelView? view)
    {
        if (view != null && views.Remove(view))
            view.Clear();
    }

    public void ReleaseAll()
    {
        foreach (var view in views)
            view.Clear();
        views.Clear();
    }

    /// <summary>Below the last one, where its entity may still stand, or from the top again; never that of an open view.</summary>
    Vector3 NextPlace()
    {
        var bottom = Math.Min(Lowest, Highest + (views.Count + 1) * Step);
        do
            height = height + Step < bottom ? Highest : height + Step;
        while (views.Exists(view => view.Place.Y == height));
        return new Vector3(0, height, 0);
    }
}
