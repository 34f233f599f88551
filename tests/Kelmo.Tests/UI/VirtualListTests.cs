using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>A window of 400 x 300 in the middle of the screen. Rows are 50 high unless a test says otherwise.</summary>
public sealed class VirtualListTests : PanelWorld
{
    const string Objects = """
        local function part(name, parent, width, height)
            local object = Engine.SceneObject.New(name)
            local rect = object:AddComponent(Engine.UiRect.BoundType())
            rect:SetParent(parent, false)
            rect.Pivot, rect.AnchorMin, rect.AnchorMax = Vector2.New(0, 1), Vector2.New(0, 1), Vector2.New(0, 1)
            rect.SizeDelta = Vector2.New(width, height)
            return object, rect
        end

        window = part('window', UI.UIRoot.Instance:GetLayerObject(3).Transform, 400, 300)
        window.Transform.AnchoredPosition = Vector2.New(440, -210)
        window:AddComponent(UILib.EmptyGraphic.BoundType())
        scroll = window:AddComponent(UILib.ScrollRect.BoundType())
        content, scroll.Content = part('content', window.Transform, 400, 300)
        template = part('template', window.Transform, 400, 50)
        template:SetActive(false)

        list = window:AddComponent(UI.UIVirtualList.BoundType())
        list.scrollRect, list.content, list.goItemPrefab = scroll, content.Transform, template
        list.arrangement, list.displayLine, list.cellWidth, list.cellHeight = 1, 6, 400, 50

        items, shown = {}, {}
        for i = 0, 9999 do items[i] = 'i' .. i end
        list.onInitializeItem = function(cell, index) shown[cell] = items[index] note('+' .. index) end
        list.onDisposeItem = function(cell, index) shown[cell] = nil note('-' .. index) end
        list.onDestroyCellCallback = function(cell, index) shown[cell] = nil note('x' .. index) end
        list.onMoveCallback = function(x, y) note('move') end
        list.onMoveEndCallback = function(line) note('end' .. line) end

        function place(index) local p = list:GetCellPosition(index) return p.x .. ',' .. p.y + 0 end
        function sized(height) -- every third row is higher; asked counts the questions
            asked = 0
            list.onGetCellSize = function(i) asked = asked + 1 return 400, i % 3 == 0 and height or 50 end
        end
        """;

    public VirtualListTests() => Run(Objects);

    UIVirtualList List => Get<UIVirtualList>("list");

    UiRect Content => List.content!;

    public override void Dispose()
    {
        Run("UI.UISceneObjectUtil.Release(window)");
        MoveTo(0, 0);
        GC.SuppressFinalize(this);
        base.Dispose();
    }

    [Fact]
    public void Ten_thousand_rows_need_the_cells_of_one_window()
    {
        Run("list:Init(10000)");
        Assert.Equal("+0 +1 +2 +3 +4 +5 +6", Taken());
        Assert.Equal(499_950 + 50, Content.Rect.Height);
        Step(3);
        Assert.Equal("", Taken());

        Scroll(120);
        Assert.Equal("-1 -0 +7 +8 move", Taken());
        Scroll(130);
        Assert.Equal("move", Taken());
        Run("list:MoveToIndex(9999, true)");
        Assert.Equal("-8 -7 -6 -5 -4 -3 -2 +9994 +9995 +9996 +9997 +9998 +9999 end9994 move".Split(' ').Order(),
            Taken().Split(' ').Order());
        Step(3);
        Assert.Equal("", Taken());
        Assert.Equal(7, Content.ChildCount);
    }

    [Theory]
    [InlineData("list.maxPerLine, list.cellWidth, list.cellWidthSpace = 3, 100, 10", "110,-50", 166_700, "0..20")]
    [InlineData("sized(80)", "0,-260", 600_020, "0..6")]
    [InlineData("list.isVerticalUp = true", "0,-499750", 500_000, "0..5")]
    [InlineData("list.isVerticalUp = true; sized(80)", "0,-599710", 600_020, "0..4")]
    [InlineData("list.arrangement, list.cellWidth, list.cellWidthSpace = 0, 60, 5", "260,0", 649_995, "0..6")]
    public void Lines_lie_where_the_sizes_of_those_before_put_them(
        string settings, string fifth, float length, string cells)
    {
        Run(settings + " list:Init(10000)");
        Assert.Equal(fifth, Get<string>("place(4)"));
        Assert.Equal(length, Math.Max(Content.Rect.Height, Content.Rect.Width), 2f);
        Assert.Equal(cells, Window());
    }

    [Fact]
    public void Scrolling_asks_for_no_size_again()
    {
        Run("sized(80) list:Init(10000)");
        Assert.Equal(10_000, Get<int>("asked"));
        for (var i = 0; i < 20; i++)
            Scroll(i * 1000);
        Assert.Equal(10_000, Get<int>("asked"));

        // Items 0 and 3 stand above the fifth.
        Run("sized(110) list:RefreshItem(0)");
        Assert.Equal("10000 0,-320", Get<string>("asked .. ' ' .. place(4)"));
        Run("sized(140) list:MarkLayoutDirty()");
        Scroll(20_100);
        Scroll(20_200);
        Assert.Equal(10_000, Get<int>("asked"));
    }

    [Fact]
    public void A_hand_drags_flings_and_stops_the_list()
    {
        Run("list.autoDock = true list:Init(100) taken()");
        MoveTo(640, 300);
        Press();
        for (var i = 1; i <= 6; i++)
            MoveTo(640, 300 + i * 15);
        Assert.DoesNotContain("end", Taken());
        Release();
        for (var i = 0; i < 600 && !Get<string>("table.concat(log)").Contains("end"); i++)
            Step();
        var docked = Content.AnchoredPosition.Y;
        Assert.Equal((0, true), (docked % 50, docked > 50));
        Assert.Single(Taken().Split(' '), word => word == $"end{docked / 50}");

        Run("list.autoDock = false list:MoveToIndex(60)");
        Step(5);
        Press();
        MoveTo(640, 330);
        MoveTo(640, 345);
        Step(2);
        Assert.Single(Taken().Split(' '), static word => word.StartsWith("end"));
        Assert.InRange(Content.AnchoredPosition.Y, docked, 2900);
        Release();
    }

    [Fact]
    public void Moves_end_once_where_their_item_then_is()
    {
        Run("list:Init(100) taken() list:MoveToIndex(40)");
        Step(5);
        Run("list:InsertItem(0) list:MoveToIndex(3, true)");
        Run("list.cellHeight = 60 list:MarkLayoutDirty()");
        Step(40);
        Assert.Equal(2400, Content.AnchoredPosition.Y);
        Assert.Single(Taken().Split(' '), "end40");
        Step(40);
        Assert.Equal("", Taken());

        Run("list:PageRight()");
        Step(40);
        Assert.Equal(2460, Content.AnchoredPosition.Y);
        Run("list:PageLeft()");
        Step(40);
        Assert.Equal(2400, Content.AnchoredPosition.Y);
        Run("list:MoveToIndex(1000, true) list:MoveToIndex(-5, true) list:Init(3) taken() list:MoveToIndex(2, true)");
        Assert.Equal(0, Content.AnchoredPosition.Y);
        Assert.Equal("end0 move", Taken());
    }

    [Fact]
    public void Scripts_hear_when_the_ends_are_reached()
    {
        Run("""
            list.onMoveToMinPos = function(there) note('min:' .. tostring(there)) end
            list.onMoveToMaxPos = function(there) note('max:' .. tostring(there)) end
            list.onMoveCallback, list.onInitializeItem, list.onDisposeItem, list.onMoveEndCallback = nil
            list:EnableEdgeNotify()
            list:Init(20)
            """);
        Assert.Equal("min:true", Taken());
        Scroll(100);
        Assert.Equal("min:false max:false", Taken());
        Scroll(700);
        Assert.Equal("max:true", Taken());
    }

    [Fact]
    public void Clicks_name_the_click_before()
    {
        Run("""
            list.onClickItem = function(index, cell, before, object)
                note(index .. '/' .. before .. '/' .. tostring(object and object.Name))
            end
            list:Init(20)
            taken()
            """);
        Step();
        Click(640, 500);
        Click(640, 360);
        Run("list:Init(20) taken()");
        Step();
        Click(640, 500);
        Assert.Equal("0/-1/nil", Taken());
    }

    [Fact]
    public void Cells_may_come_one_a_frame()
    {
        Run("list.isUseCoroutineForInit = true list:Init(100)");
        Assert.Equal("+0", Taken());
        Step();
        Assert.Equal("+1", Taken());
        Assert.True(List.isCoroutineCreatingItems);
        Scroll(1000);
        Step(10);
        Assert.Equal("20..26", Window());
        Assert.False(List.isCoroutineCreatingItems);
    }

    /// <summary>The place is the same as before, but the cells are not.</summary>
    [Theory]
    [InlineData("list:Init(40)")]
    [InlineData("list:Init(3) list:Init(40)")]
    [InlineData("list:ResetItemCount(3) list:ResetItemCount(40)")]
    public void A_list_that_is_filled_anew_and_scrolled_back_has_its_cells(string fill)
    {
        Run("list:Init(40)");
        Scroll(1000);
        Run($"taken() local place = content.Transform.AnchoredPosition {fill} content.Transform.AnchoredPosition = place");
        Step();
        Assert.Equal("20..26", Window());
        Assert.DoesNotContain("move", Taken());
        Run("list:Clear()");
        Step();
        Assert.Equal("", Taken());
    }

    /// <summary>Whatever scripts do to the list, also while they fill it, each cell shows the item of its place.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("list.isVerticalUp = true")]
    [InlineData("list.maxPerLine = 4")]
    [InlineData("sized(90)")]
    [InlineData("list.arrangement, list.cellWidth, list.displayLine = 0, 60, 7")]
    public void Cells_show_the_items_of_their_places(string settings)
    {
        Run(settings + """
             local next = 10000
            count = 30
            local function fresh() next = next + 1 return 'i' .. next end
            function insert(at)
                for i = count, at + 1, -1 do items[i] = items[i - 1] end
                items[at], count = fresh(), count + 1
                list:InsertItem(at)
            end
            function remove(at)
                for i = at, count - 2 do items[i] = items[i + 1] end
                count = count - 1
                list:RemoveItem(at)
            end
            function resize(to)
                for i = count, to - 1 do items[i] = fresh() end
                count = to
                list:ResetItemCount(to)
            end

            local fill, depth = list.onInitializeItem, 0
            list.onInitializeItem = function(cell, index)
                fill(cell, index)
                if trouble and depth < 3 then
                    depth = depth + 1
                    local done = trouble
                    trouble = nil
                    done()
                    depth = depth - 1
                end
            end
            list:Init(count)
            """);
        var random = new Random(7);
        for (var i = 0; i < 300; i++)
        {
            var count = Get<int>("count");
            var at = random.Next(count + 1);
            var change = random.Next(6) switch
            {
                0 or 1 => $"insert({at})",
                2 or 3 when at < count => $"remove({at})",
                4 => $"resize({random.Next(60)})",
                _ => $"list:MoveToIndex({at}, {(random.Next(2) == 0 ? "true" : "false")})",
            };
            if (random.Next(3) == 0)
                Run($"trouble = function() {change} end list:RefreshAll() trouble = nil");
            else if (random.Next(6) == 0)
                Run($"trouble = error pcall(function() {change} end) trouble = nil list:RefreshAll()");
            else
                Run(change);
            Step(random.Next(3));
            Check(change);
        }

        void Check(string change)
        {
            var cells = Get<string>("""
                (function()
                    local all = {}
                    for cell, item in pairs(shown) do
                        local index = tonumber(cell.Name)
                        all[#all + 1] = index .. (items[index] == item and '' or '!')
                    end
                    return table.concat(all, ' ')
                end)()
                """).Split(' ');
            Assert.Equal(cells.Distinct(), cells);
            var hidden = SeenItems().Select(static item => item.ToString()).Except(cells);
            Assert.Empty(hidden.Select(item => $"{item} after {change}"));
        }
    }

    [Theory]
    [InlineData("list.cellHeight = 0")]
    [InlineData("list.cellHeight = 0 / 0")]
    [InlineData("list.maxPerLine = 0")]
    [InlineData("list.onGetCellSize = function() end")]
    [InlineData("list.onGetCellSize = function() return 'wide', {} end")]
    [InlineData("list.onGetCellSize = function() return -5, 0 / 0 end")]
    [InlineData("list.onGetCellSize = function() return list:GetCellPosition(5).x, 50 end")]
    public void Nonsense_for_a_size_leaves_a_list_that_works(string settings)
    {
        Run(settings + " list:Init(50) list:MoveToIndex(20, true) list:RemoveItem(3) list:Init(10)");
        Assert.StartsWith("0..", Window());
        Step(3);
        Assert.True(float.IsFinite(Content.Rect.Height + Content.AnchoredPosition.Y));
    }

    [Fact]
    public void A_list_makes_up_for_a_cell_that_is_gone_also_while_it_is_hidden()
    {
        Run("""
            window:SetActive(false)
            list:Init(20)
            Engine.EngineObject.DestroyNow(content.Transform:GetChild(0).SceneObject)
            list:RefreshAll()
            window:SetActive(true)
            """);
        Assert.Equal("0..6", Window());
    }

    [Fact]
    public void Errors_of_scripts_come_back_to_the_caller_and_cost_one_cell()
    {
        Run("""
            local fill = list.onInitializeItem
            list.onInitializeItem = function(cell, index) if index == 2 then error('broken') end fill(cell, index) end
            ok = pcall(function() list:Init(20) end)
            """);
        Assert.False(Get<bool>("ok"));
        Scroll(10);
        Assert.Equal("+0 +1 +3 +4 +5 +6 move", Taken());
        Run("list:Init(-1) list:RemoveItem(20) list:RemoveItem(-1) list:InsertItem(21) list:RefreshItem(50)");
        Assert.Equal("", Taken());
        Run("list:Init(0) list:MoveToIndex(4, true) list:PageLeft() list:RefreshAll() list:InsertItem(0)");
        Assert.Equal("0..0", Window());
        Run("UI.UISceneObjectUtil.Release(template)");
        Step();
        Run("list:ResetItemCount(9) list:Init(5)");
        Assert.Equal("0..0", Window());
    }

    [Fact]
    public void What_is_behind_a_removed_item_moves_up_before_its_cell_leaves()
    {
        Run("list:Init(100) taken() list:RemoveItem(3)");
        Assert.Equal("+5 +4 +3 -3 +6", Taken());
        Run("list:ResetItemCount(5) taken() list:RemoveItem(2)");
        Assert.Equal("+3 +2 x2", Taken());

        // Cells wait in the order in which they became spare.
        Run("list:Init(100)");
        Step();
        Run("first, second = list.content:GetChild(4).SceneObject, list.content:GetChild(1).SceneObject");
        Run("list:RemoveItem(4, false) list:RemoveItem(1, false) list:RefreshAll()");
        Assert.Equal("05 06", Get<string>("first.Name .. ' ' .. second.Name"));
    }

    [Theory]
    [InlineData("list:InsertItem(0)")]
    [InlineData("list:RemoveItem(0)")]
    [InlineData("list:RefreshAll()")]
    [InlineData("list:ResetItemCount(3)")]
    [InlineData("list:MoveToIndex(2, true)")]
    [InlineData("list:Init(3)")]
    public void A_list_that_has_ended_does_nothing(string call)
    {
        Run("list:Init(20) taken() list:DestroyChildren(content.Transform) UI.UISceneObjectUtil.DestroyComponent(list)");
        Step();
        Run(call);
        Assert.Equal(("", 0), (Taken(), Get<int>("content.Transform.ChildCount")));
    }

    /// <summary>Items in the window, unless the list is just springing back from one of its ends.</summary>
    IEnumerable<int> SeenItems()
    {
        var isVertical = List.arrangement == UIVirtualListArrangement.Vertical;
        var (passed, length, window) = isVertical
            ? (Content.AnchoredPosition.Y, Content.Rect.Height, 300)
            : (-Content.AnchoredPosition.X, Content.Rect.Width, 400);
        var isAtRest = passed >= 0 && passed <= Math.Max(length - window, 0);
        return Enumerable.Range(0, isAtRest ? List.ItemCount : 0).Where(item =>
        {
            var place = List.GetCellPosition(item);
            var start = isVertical ? -place.Y : place.X;
            return start + 50 > passed && start < passed + window;
        });
    }

    void Scroll(float to)
    {
        Content.AnchoredPosition = List.arrangement == UIVirtualListArrangement.Vertical
            ? new Vector2(0, to)
            : new Vector2(-to, 0);
        Step();
    }

    /// <summary>The first and the last item that are shown.</summary>
    string Window()
    {
        var cells = Enumerable.Range(0, Content.ChildCount).Select(i => Content.GetChild(i).SceneObject)
            .Where(static cell => cell.OwnActive).Select(static cell => int.Parse(cell.Name)).Order().ToArray();
        return $"{cells[0]}..{cells[^1]}";
    }
}
