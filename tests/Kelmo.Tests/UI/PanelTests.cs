/*
 * Checks which panel gets a click when several overlap, and that a picture starts to take clicks
 * once its RaycastTarget is set. The scripts attach listeners that write to the log, the tests
 * click at points of the screen, and Taken tells who answered.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class PanelTests : PanelWorld
{
    [Fact]
    public void Three_panels_lie_over_each_other_and_the_one_in_front_takes_the_click()
    {
        Install();
        Run("""
            function openBox(layer, span)
                local panel = open('box', layer)
                panel.name = 'box' .. layer
                return panel
            end
            panels = { openBox(4), openBox(2), openBox(6) }
            function listen(i)
                UI.ClickLuaListener.Get(panels[i].viewTable.area).onClick = function() note(panels[i].name) end
            end
            """);
        // The three panels note the same words, so this wait cannot tell them apart; the five
        // frames after it give the others time.
        WaitFor("box:loaded");
        Step(5);
        Run("taken() for i = 1, 3 do listen(i) end");
        Run("for i = 1, 3 do note(panels[i].panel:GetSortingOrder()) end");
        // The sorting order is 100 times the layer, whatever order the panels were opened in.
        Assert.Equal("400 200 600", Taken());
        Click(640, 360);
        Assert.Equal("box6", Taken());

        Run("panels[3].panel:Hide()");
        Click(640, 360);
        Run("panels[3].panel:Show()");
        Click(640, 360);
        Run("close(panels[3])");
        Click(640, 360);
        Assert.Equal("box4 box6 box4", Taken());

        Run("panels[3] = openBox(6)");
        WaitFor("box:loaded");
        // The new panel has a new viewTable, so the listener of the closed one does not serve it.
        Run("listen(3)");
        Click(640, 360);
        // This point lies beside the boxes, so it adds no note.
        Click(900, 360);
        Assert.Equal("box6", Taken());
        Run("for i = 1, 3 do close(panels[i]) end");
    }

    [Fact]
    public void A_picture_of_an_open_panel_takes_clicks_as_soon_as_it_is_told_to()
    {
        Install();
        Run("panel = open('box', 4)");
        WaitFor("box:loaded");
        // Hide and Show run while the area refuses touches, so it must be taken up again
        // afterwards by the property alone.
        Run("""
            local area = panel.viewTable.area
            UI.ClickLuaListener.Get(area).onClick = function() note('click') end
            area.RaycastTarget = false
            panel.panel:Hide()
            panel.panel:Show()
            """);
        Click(640, 360);
        Assert.Equal("", Taken());
        Run("panel.viewTable.area.RaycastTarget = true");
        Click(640, 360);
        Assert.Equal("click", Taken());
        Run("close(panel)");
    }
}
