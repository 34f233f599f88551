using System.Reflection;
using Kelmo.Engine;
using Kelmo.Lua;

namespace UILib;

/// <summary>The objects of a view that scripts or the host reach by name.</summary>
public class UIViewBinder : ScriptComponent
{
    const string RootName = "root";
    const string Separator = "_";
    const string ObjectKey = "object";
    const string RectKey = "rect";
    const string ObjectField = "viewObject";
    const string RectField = "viewRect";

    public UIBindField[] fields = [];

    /// <summary>What a bound object may be; content lists its choices by it.</summary>
    public enum BindFieldKind
    {
        SceneObject,
        Transform,
        RectTransform,
        Text,
        Image,
        RawImage,
        Button,
        Toggle,
        Slider,
        Scrollbar,
        Dropdown,
        InputField,
        ScrollRect,
        ToggleGroup,
        HorizontalLayoutGroup,
        VerticalLayoutGroup,
        GridLayoutGroup,
        CanvasGroup,
        Canvas,
        ColorGraphic,
        EmptyGraphic,
        PolygonGraphic,
    }

    /// <summary>
    /// Writes the binder's own object and rectangle and all bound objects. Keys begin with the binder's name, except
    /// those of the view's root.
    /// </summary>
    public static void ExportToLua(UIViewBinder binder, LuaTableRef table, string rootName)
    {
        var name = binder.Name;
        var prefix = name == RootName || name == rootName ? "" : name + Separator;
        table[prefix + ObjectKey] = binder.SceneObject;
        table[prefix + RectKey] = binder.Transform as UiRect;
        foreach (var field in binder.fields)
        {
            if (field.obj == null)
                EngineLog.Write($"{name} binds an object that is missing", LogKind.Error);
            else
                table[prefix + field.obj.Name] = field.obj;
        }
    }

    /// <summary>
    /// Fills the marked fields that the host's own class declares. The first one without an object ends it.
    /// </summary>
    public static void BindFields(UIViewBinder binder, object host)
    {
        const BindingFlags Own =
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        foreach (var field in host.GetType().GetFields(Own))
        {
            if (field.Name == ObjectField)
            {
                field.SetValue(host, binder.SceneObject);
            }
            else if (field.Name == RectField)
            {
                field.SetValue(host, binder.Transform as UiRect);
            }
            else if (field.IsDefined(typeof(BinderUIFieldAttribute), false))
            {
                if (Array.Find(binder.fields, bound => bound.obj.OrNull()?.Name == field.Name).obj is not { } target)
                {
                    EngineLog.Write($"{binder.Name} binds nothing named {field.Name}", LogKind.Error);
                    return;
                }

                field.SetValue(host, target);
            }
        }
    }

    protected override void OnCreated() => Enabled = false;

    public struct UIBindField
    {
        /// <summary>A scene object or a component.</summary>
        public EngineObject? obj;
    }
}
