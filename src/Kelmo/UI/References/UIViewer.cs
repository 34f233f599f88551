/*
 * Finds a view's binders through its viewer and runs UIViewBinder over them in array order, either
 * to write their objects to one Lua table or to fill one host each.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace UILib;

/// <summary>On the root of a view: all its binders.</summary>
public class UIViewer : ScriptComponent
{
    public UIViewBinder[] binders = [];

    public static void ExportToLua(SceneObject view, LuaTableRef table)
    {
        foreach (var binder in BindersOf(view))
            UIViewBinder.ExportToLua(binder, table, view.Name);
    }

    /// <param name="hosts">One for each binder, in their order.</param>
    public static void BindFields(SceneObject view, object[] hosts)
    {
        var binders = BindersOf(view);
        // The binders set the count: with 3 binders and 2 hosts the third step throws after two
        // hosts are filled, while surplus hosts are ignored.
        for (var i = 0; i < binders.Length; i++)
            UIViewBinder.BindFields(binders[i], hosts[i]);
    }

    protected override void OnCreated() => Enabled = false;

    static UIViewBinder[] BindersOf(SceneObject view) => view.FindComponent<UIViewer>() is { } viewer
        ? viewer.binders
        : throw new InvalidOperationException($"{view.Name} has no viewer");
}
