using Kelmo.Engine;

namespace Kelmo;

/// <summary>Stands in for a view that cannot be loaded: covers its parent and says what is missing.</summary>
static class MissingView
{
    const int FontSize = 24;

    public static SceneObject Make(string path)
    {
        var view = new SceneObject(path, typeof(UiRect)) { Layer = UIConstants.UILayer };
        UIUtil.Stretch((UiRect)view.Transform);
        var text = view.AddComponent<UILib.Text>();
        (text.Text, text.FontSize) = ($"The panel {path} is missing.", FontSize);
        text.Alignment = TextAnchor.MiddleCentre;
        (text.Font, text.RaycastTarget) = (UIResManager.Current.FindDefaultFont(), false);
        return view;
    }
}
