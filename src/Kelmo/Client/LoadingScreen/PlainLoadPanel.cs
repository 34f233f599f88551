/*
 * Builds a minimal loading screen in code, for UILoadPanel.LoadTemplate to use when no template
 * can be loaded. Make returns the root with its texts and a hidden dialog; UILoadPanel then finds
 * the parts by object name, so the names here must match those it looks for.
 */
using System.Numerics;
using Kelmo.Engine;
using Button = UILib.Button;
using Text = UILib.Text;

namespace Kelmo;

/// <summary>A loading screen that needs no file: it says what happens, asks, and offers the repair.</summary>
static class PlainLoadPanel
{
    const int FontSize = 22;

    public static SceneObject Make()
    {
        var root = new SceneObject("loading", typeof(UiRect)) { Layer = UIConstants.UILayer };
        UIUtil.Stretch((UiRect)root.Transform);
        AddText(root, "statusTxt", new Vector2(0, 80));
        AddText(root, "hintTxt", new Vector2(0, 40));
        // AddText turns clicks off for a text; this one needs them, as a click on it offers the
        // repair.
        AddText(root, "clearCacheTxt", new Vector2(0, -220)).RaycastTarget = true;

        var dialog = Add(root, "dialogNode", Vector2.Zero);
        AddText(dialog, "dialogTxt", new Vector2(0, -40));
        AddButton(dialog, "confirmBtn", 110);
        AddButton(dialog, "cancelBtn", -110);
        // Stays hidden until SetDialog has a question to show.
        dialog.SetActive(false);
        return root;
    }

    static SceneObject Add(SceneObject parent, string name, Vector2 place)
    {
        var child = new SceneObject(name, typeof(UiRect)) { Layer = parent.Layer };
        child.Transform.SetParent(parent.Transform, false);
        (((UiRect)child.Transform).AnchoredPosition, ((UiRect)child.Transform).SizeDelta) = (place, new Vector2(1000, 32));
        return child;
    }

    static Text AddText(SceneObject parent, string name, Vector2 place)
    {
        var text = Add(parent, name, place).AddComponent<Text>();
        (text.FontSize, text.Alignment) = (FontSize, TextAnchor.MiddleCentre);
        (text.Font, text.RaycastTarget) = (UIResManager.Current.FindDefaultFont(), false);
        return text;
    }

    static void AddButton(SceneObject dialog, string name, float x)
    {
        // At 180 wide and centred on 110 and -110, the two buttons leave a gap of 40 between them.
        var button = Add(dialog, name, new Vector2(x, -110));
        ((UiRect)button.Transform).SizeDelta = new Vector2(180, 48);
        button.AddComponent<UILib.ColorGraphic>().Colour = new Colour(0.3f, 0.3f, 0.35f, 1);
        button.AddComponent<Button>();
        // BindWidgets finds this label below the button and keeps it as confirmBtnTxt or
        // cancelBtnTxt.
        AddText(button, "Text", Vector2.Zero);
    }
}
