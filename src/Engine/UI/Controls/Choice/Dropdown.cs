/*
 * Shows the chosen option in a caption and opens a list of all options on a click or submit. Show
 * marks the row of the template, lays a full-size blocker over the root canvas, copies the
 * template above it, fills in one row per option and turns the list over if it leaves the canvas.
 * Choosing a row sets Value and hides the list; a click on the blocker hides it without a choice.
 * List, blocker and items exist together and are dropped together in Close.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Shows one of several choices, and all of them in a list when it is used.</summary>
public class Dropdown : Selectable, IClickHandler, ISubmitHandler, ICancelHandler
{
    const int ListOrder = 30_000;

    readonly List<DropdownItem> items = [];

    [Stored("Template")]
    UiRect? template;

    [Stored("CaptionText")]
    TextLabel? captionText;

    [Stored("CaptionImage")]
    Image? captionImage;

    [Stored("ItemText")]
    TextLabel? itemText;

    [Stored("ItemImage")]
    Image? itemImage;

    [Stored("Options")]
    List<DropdownOption>? options = [];

    [Stored("Value")]
    int chosen;

    SceneObject? list;
    SceneObject? blocker;

    /// <summary>Shows the present choice in the caption.</summary>
    public new void Refresh()
    {
        // As an unsigned number a negative choice is huge, so one comparison catches both ends.
        // Out of range means an empty caption and no image.
        var option = (uint)chosen < (uint)Options.Count ? Options[chosen] : null;
        if (captionText.OrNull() is { } text)
            text.Text = option?.Text ?? "";
        if (captionImage.OrNull() is not { } image)
            return;
        image.Sprite = option?.Image;
        // Switched off without a sprite, so that no empty image is drawn.
        image.Enabled = image.Sprite != null;
    }

    public void AddOptions(List<DropdownOption> added)
    {
        Options.AddRange(added);
        Refresh();
    }

    public void AddOptions(List<string> added) => AddOptions(added.ConvertAll(static text => new DropdownOption(text)));

    public void AddOptions(List<Sprite> added) =>
        AddOptions(added.ConvertAll(static image => new DropdownOption(image)));

    /// <summary>
    /// The choice goes back to 0 directly, not through Value, so ValueChanged is not invoked.
    /// </summary>
    public void ClearOptions()
    {
        Options.Clear();
        chosen = 0;
        Refresh();
    }

    public virtual void OnPointerClick(PointerEvent? pointer)
    {
        if (PointerEvent.IsLeft(pointer))
            Show();
    }

    public virtual void OnSubmit(UiEvent? submit) => Show();

    public virtual void OnCancel(UiEvent? cancel) => Hide();

    /// <summary>Opens a copy of the template above everything else. A press beside it closes it.</summary>
    public void Show()
    {
        // PrepareItem comes last because it may add a component to the template or log an error,
        // which should not happen when the list cannot open anyway.
        if (list != null || !IsActive() || !IsInteractable() || OwnRect?.Canvas == null
            || template.OrNull() is not { } model || PrepareItem(model) is not { } row)
            return;
        blocker = MakeBlocker();
        list = (SceneObject)Copy(model.SceneObject, model.Parent);
        list.Name = "List";
        list.SetActive(true);
        PutOnTop(list, ListOrder);
        // Filling sets the final height, so it has to come before the test whether the list fits
        // the canvas.
        Fill(list, row);
        KeepInside((UiRect)list.Transform);
        // Keys then start from the present choice.
        if ((uint)chosen < (uint)items.Count)
            EventSystem.Current?.Select(items[chosen].SceneObject);
    }

    public void Hide()
    {
        if (list == null)
            return;
        // Selection goes back to the dropdown, as the selected row is about to vanish. OnDisabled
        // calls Close alone and so selects nothing.
        Close();
        Select();
    }

    /// <summary>An inactive object below: a background, and in it one row with a toggle.</summary>
    public UiRect? Template
    {
        get => template;
        set => template = value;
    }

    public TextLabel? CaptionText
    {
        get => captionText;
        set
        {
            captionText = value;
            Refresh();
        }
    }

    public Image? CaptionImage
    {
        get => captionImage;
        set
        {
            captionImage = value;
            Refresh();
        }
    }

    public TextLabel? ItemText
    {
        get => itemText;
        set => itemText = value;
    }

    public Image? ItemImage
    {
        get => itemImage;
        set => itemImage = value;
    }

    /// <summary>The control's own list. Call <see cref="Refresh"/> after changing it.</summary>
    [AllowNull]
    public List<DropdownOption> Options
    {
        get => options ??= [];
        set
        {
            options = value;
            Refresh();
        }
    }

    public ValueEvent<int>? ValueChanged { get; set; } = new();

    /// <summary>Number of the choice, from 0.</summary>
    public int Value
    {
        get => chosen;
        set
        {
            // With 3 options, 7 becomes 2 and -1 becomes 0. With none, the inner Max keeps the
            // upper limit at 0; at -1 it would lie below the lower one and Clamp would throw.
            var wanted = Math.Clamp(value, 0, Math.Max(Options.Count - 1, 0));
            if (chosen == wanted)
                return;
            // Choice and caption are set before the listeners run, so they see the new state.
            chosen = wanted;
            Refresh();
            ValueChanged?.Invoke(wanted);
        }
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        Refresh();
    }

    protected internal override void OnDisabled()
    {
        Close();
        base.OnDisabled();
    }

    internal override void OnCanvasHidden() => Close();

    /// <summary>At once: until the end of the frame the blocker would take clicks.</summary>
    void Close()
    {
        list.OrNull()?.SetActive(false);
        blocker.OrNull()?.SetActive(false);
        Destroy(list);
        Destroy(blocker);
        list = blocker = null;
        // The rows belonged to the list that is being destroyed.
        items.Clear();
    }

    void PutOnTop(SceneObject target, int order)
    {
        // Used for list and blocker alike. A canvas that the template already has is taken over,
        // and its sorting is overwritten.
        var canvas = (Canvas)(target.FindComponent(typeof(Canvas)) ?? target.AddComponent(typeof(Canvas)));
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, order);
        canvas.SortingLayerName = OwnRect!.Canvas!.SortingLayerName;
        if (target.FindComponent(typeof(CanvasRaycaster)) == null)
            target.AddComponent(typeof(CanvasRaycaster));
    }

    /// <summary>Marks the row of the template, so that its copies know their parts.</summary>
    DropdownItem? PrepareItem(UiRect model)
    {
        if (model.SceneObject.FindComponentBelow(typeof(Toggle), true) is not Toggle toggle)
        {
            EngineLog.Write($"The template of the dropdown {Name} has no row with a toggle", LogKind.Error);
            return null;
        }

        var row = toggle.SceneObject;
        // From the second opening on the component is found again. Its parts are still set each
        // time, as ItemText or ItemImage may have changed.
        var item = (DropdownItem)(row.FindComponent(typeof(DropdownItem)) ?? row.AddComponent(typeof(DropdownItem)));
        (item.Toggle, item.Text, item.Image) = (toggle, itemText.OrNull(), itemImage.OrNull());
        return item;
    }

    SceneObject MakeBlocker()
    {
        var target = new SceneObject("Blocker", typeof(UiRect)) { Layer = SceneObject.Layer };
        var rect = (UiRect)target.Transform;
        // Anchors from 0 to 1 with no extra size stretch it over the whole root canvas, wherever
        // the dropdown itself lies.
        rect.SetParent(OwnRect!.Canvas!.RootCanvas.Transform, false);
        (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        // One below the list, so the rows get their clicks first and the blocker gets those beside
        // them.
        PutOnTop(target, ListOrder - 1);
        ((Image)target.AddComponent(typeof(Image))).Colour = Colour.Clear;
        ((Button)target.AddComponent(typeof(Button))).Clicked!.AddListener(Hide);
        return target;
    }

    void Fill(SceneObject opened, DropdownItem model)
    {
        var row = (DropdownItem)opened.FindComponentBelow(typeof(DropdownItem), true)!;
        var rect = (UiRect)row.Transform;
        var content = rect.ParentRect!;
        // Margins between row and content in the template, both in the space of the content. With
        // 4 above and rows 20 high, the rows start at 4, 24 and 44 from the top.
        var above = content.Rect.MaxY - (rect.LocalPosition.Y + rect.Rect.MaxY);
        var below = rect.LocalPosition.Y + rect.Rect.Y - content.Rect.Y;
        var height = rect.Rect.Height;
        items.Clear();
        // All copies are made before any row is filled, so each is taken from the row as the
        // template has it.
        for (var i = 0; i < Options.Count; i++)
        {
            var item = i == 0 ? row : (DropdownItem)Copy(row, content);
            items.Add(item);
            ((UiRect)item.Transform).SetInset(UiEdge.Top, above + i * height, height);
        }

        for (var i = 0; i < items.Count; i++)
            FillItem(items[i], i);
        // Without options the first row is still there and has to be hidden.
        row.SceneObject.SetActive(items.Count > 0);

        // Room for more rows below the one of the template is no edge.
        var edge = below >= height ? above : Math.Max(below, 0);
        // With 4 above, 4 below and three rows of 20 this gives 68. Were 45 free below, the upper
        // margin would stand in for it and the result would be the same.
        SetHeight(content, above + edge + items.Count * height);
        var window = (UiRect)opened.Transform;
        // The window shrinks to short content but does not grow for long content.
        if (window.Rect.Height > content.Rect.Height)
            SetHeight(window, content.Rect.Height);
    }

    /// <summary>The upper edge stays.</summary>
    static void SetHeight(UiRect rect, float height)
    {
        var change = height - rect.Rect.Height;
        rect.SetSize(UiAxis.Vertical, height);
        // Growing by 40 around a pivot at 0.5 lifts the upper edge by 20, so the rect moves down
        // by 20. With the pivot at 1 nothing moves.
        rect.AnchoredPosition -= new Vector2(0, change * (1 - rect.Pivot.Y));
    }

    void FillItem(DropdownItem item, int index)
    {
        item.SceneObject.Name = $"Item {index}";
        item.SceneObject.SetActive(true);
        if (item.Text != null)
            item.Text.Text = Options[index].Text ?? "";
        if (item.Image != null)
        {
            item.Image.Sprite = Options[index].Image;
            item.Image.Enabled = item.Image.Sprite != null;
        }

        item.Toggle!.Set(index == chosen, false);
        // Added after the mark is set, so marking the present choice cannot count as choosing. The
        // toggle's new value is ignored: a change of either kind chooses the row.
        item.Toggle.ValueChanged!.AddListener(_ => Choose(index));
    }

    void Choose(int index)
    {
        // Once the list is closed, late changes of its toggles no longer count.
        if (list == null)
            return;
        Value = index;
        Hide();
    }

    /// <summary>A list that would leave the canvas opens to the other side, if more of it is seen there.</summary>
    static void KeepInside(UiRect opened)
    {
        if (opened.Canvas?.RootCanvas is not { } root)
            return;
        for (var axis = 0; axis < 2; axis++)
        {
            var hidden = Hidden(axis);
            if (hidden <= 0.01f)
                continue;
            // Mirrored on trial and measured again. If 30 was hidden and now 50 is, a second
            // mirroring restores the first layout; on a tie it stays mirrored.
            UiRectUtility.MirrorLayout(opened, axis, false, false);
            if (Hidden(axis) > hidden)
                UiRectUtility.MirrorLayout(opened, axis, false, false);
        }

        // Overhang on both sides together: a list from -10 to 105 in a room from 0 to 100 gives 10
        // + 5 = 15.
        float Hidden(int axis)
        {
            var (area, room) = (UiRectUtility.OwnBounds(root.Rect, opened), root.Rect.Rect);
            return Math.Max(room.MinCorner[axis] - area.MinCorner[axis], 0)
                + Math.Max(area.MaxCorner[axis] - room.MaxCorner[axis], 0);
        }
    }
}
