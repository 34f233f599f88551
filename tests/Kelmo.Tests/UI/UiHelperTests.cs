/*
 * Checks the static UI helpers and the UI root as scripts see them. Most tests are one Lua chunk
 * whose assert or error fails the test. The test of screen points needs two chunks with real
 * frames between them, because a press must pass through the input first, and it hands its objects
 * over in Lua globals. The canvas test is written in C#, since it changes the screen size.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class UiHelperTests : PanelWorld
{
    [Fact]
    public void Rectangles_are_placed_with_plain_numbers()
    {
        // The holder is 400 by 300 and its centre is the origin, so its left edge lies at -200. An
        // inset of 10 with width 200 puts the centre at -200 + 10 + 100 = -90. SetInsetKeepHeight
        // leaves the height at 50 and makes the width 50 as well, hence -200 + 10 + 25 = -165.
        // With CenterAnchor (0, 0) the centre moves to the lower left corner, (-200, -150). The
        // anchor is shared state, so it is put back to the middle before the next step. A layer of
        // 5.9 is cut to 5.
        Run("""
            local R = UI.UIRectTransformUtil
            local holder = Engine.SceneObject.New('holder'):AddComponent(Engine.UiRect.BoundType())
            R.SetSizeDelta(holder, 400, 300)
            local object = Engine.SceneObject.New('child')
            local rect = object:AddComponent(Engine.UiRect.BoundType())
            local function is(x, y, width, height)
                local r = rect.Rect
                local place = rect.LocalPosition
                local found = table.concat({ place.x, place.y, r.Width, r.Height }, ' ')
                local wanted = table.concat({ x, y, width, height }, ' ')
                if found ~= wanted then error(found .. ' is not ' .. wanted, 2) end
            end
            R.SetLocalPositionXY(rect, 5, 6)
            R.SetParent(rect, holder.SceneObject)
            is(5, 6, 100, 100)
            R.ResetToZero(rect)
            is(0, 0, 400, 300)
            R.ResetToCenter(rect)
            is(0, 0, 0, 0)
            R.SetSizeDelta(rect, 200, 50)
            R.SetInsetKeepWidth(rect, 0, 10)
            is(-90, 0, 200, 50)
            R.SetInsetKeepHeight(rect, 0, 10)
            is(-165, 0, 50, 50)
            UI.UIUtil.CenterAnchor = Vector2.New(0, 0)
            UI.UIUtil.CenterAtReferenceSize(rect)
            is(-200, -150, 1280, 720)
            UI.UIUtil.CenterAnchor = Vector2.New(0.5, 0.5)
            UI.UIUtil.Stretch(rect)
            is(0, 0, 400, 300)
            R.SetWidth(rect, 60)
            R.SetHeight(rect, 70)
            is(0, 0, 60, 70)

            local S = UI.UISceneObjectUtil
            S.SetPositionXY(object, 1, 2)
            assert(R.FindChild(holder, 'child') == object and S.FindChild(object, 'child') == nil)
            assert(UI.UITransformUtil.FindChild(holder, 'child/x') == nil)
            assert(UI.UIComponentUtil.FindChild(holder, 'child') == object)
            assert(not pcall(R.SetParent, rect, nil) and not pcall(R.SetActive, nil, true))
            assert(not pcall(S.SetActive, rect, true))
            UI.UIUtil.SetLayerRecursive(holder.SceneObject, 5.9)
            assert(object.Layer == 5)
            S.Release(holder.SceneObject)
            """);
    }

    [Fact]
    public void Points_of_the_screen_lie_on_rectangles()
    {
        Run("""
            local root = UI.UIRoot.Instance
            local camera = root:GetCameraObject():FindComponent(Engine.Camera.BoundType())
            local object = Engine.SceneObject.New('target')
            object:AddComponent(UILib.Image.BoundType())
            object.Layer = GameDefines.LayerUI8
            UI.UISceneObjectUtil.SetParent(object, root:GetLayerObject(8))
            UI.UISceneObjectUtil.SetLocalPosition(object, 100, 0, 0)
            target, rect, eye = object, object.Transform, camera
            """);
        Step(2);
        // The screen centre is (640, 360), so the target, 100 to the right, has its centre at
        // (740, 360) and reaches from x = 690 to 790. That is why (750, 370) gives (10, 10), x =
        // 780 is inside and x = 800 outside. The depth of 99 has no effect on the local point.
        // Nothing is pressed yet, so the touch index is -1.
        Run("""
            local U = UI.UIUtil
            local function near(point, x, y)
                assert(math.abs(point.x - x) < 0.01 and math.abs(point.y - y) < 0.01, point.x .. ' ' .. point.y)
            end
            near(U.ScreenToUILocalPoint(eye, rect, Vector3.New(750, 370, 99)), 10, 10)
            near(U.WorldToUILocalPoint(eye, rect, rect.Position), 0, 0)
            near(U.ScreenToUIWorldPoint(eye, rect, Vector3.New(740, 360, 0)), rect.Position.x, rect.Position.y)
            assert(U.IsScreenPointInRect(eye, rect, Vector3.New(780, 400, 0)))
            assert(not U.IsScreenPointInRect(eye, rect, Vector3.New(800, 400, 0)))
            assert(U.RaycastAll(Vector2.New(740, 360)).Count == 1 and U.RaycastAll(Vector2.New(10, 10)).Count == 0)
            assert(U.LastTouchIndex() == -1 and U.GetTouchedObject() == nil)
            assert(U.IsTouchOverNothing() and not U.IsTouchOverUI())
            assert(not pcall(U.GetTouchPosition, 0, 1) and U.EmptyRect().Width == 0)
            """);
        MoveTo(740, 360);
        Runtime.Current.Input.Add(InputEvent.OfButton(0, true));
        Step();
        // The press has gone through one frame and now counts as touch 0 on the target.
        Run("""
            local U = UI.UIUtil
            assert(U.LastTouchIndex() == 0 and U.GetTouchPosition().x == 740 and U.GetTouchedObject() == target)
            assert(U.IsTouchOverUI() and not U.IsTouchOverNothing())
            UI.UISceneObjectUtil.Release(target)
            """);
        Release();
    }

    [Fact]
    public void Colours_are_read_and_written()
    {
        // Text that is no colour still gives a colour with full green instead of an error. Writing
        // limits each channel to a byte: 1.5 becomes FF, and 0.5 is 127.5, rounded to 80. The
        // image itself keeps a red of 2 without a limit. With autoNativeSize on, setting the
        // sprite also shrinks the rectangle below its first 100.
        Run("""
            local C = UI.UIColorUtil
            local red = C.ParseHtmlColor('#FF0000')
            assert(red.r == 1 and red.g == 0 and red.a == 1 and C.ParseHtmlColor('no colour').g == 1)
            assert(C.ToHtmlColor(red) == 'FF0000FF' and C.ToHtmlColor(Colour.New(1.5, 0.5, 0, 0)) == 'FF800000')
            local image = Engine.SceneObject.New('image'):AddComponent(UILib.Image.BoundType())
            UI.UIComponentUtil.SetImageRgb(image, 2, 0.5, 0)
            UI.UIComponentUtil.SetImageAlpha(image, 0.25)
            assert(image.Colour.r == 2 and image.Colour.a == 0.25)
            image.autoNativeSize = true
            UI.UIComponentUtil.SetSprite(image, UILib.Image.WhiteSprite)
            assert(image.Sprite == UILib.Image.WhiteSprite and image.UiRect.SizeDelta.x < 100)
            UI.UISceneObjectUtil.Release(image.SceneObject)
            """);
    }

    [Theory]
    [InlineData(2400, 1080, 1600, 720)]
    [InlineData(1024, 768, 1280, 960)]
    public void The_canvas_holds_the_whole_reference_area_on_every_screen(
        int width, int height, float canvasWidth, float canvasHeight)
    {
        // The smaller of the two ratios to 1280 by 720 sets the scale, so the canvas can grow
        // beyond the reference but not fall below it. For 2400 by 1080 it is min(1.875, 1.5) =
        // 1.5, giving 1600 by 720. For 1024 by 768 it is min(0.8, 1.07) = 0.8, giving 1280 by 960.
        Runtime.Current.Rendering.ScreenSize = (width, height);
        Step();
        var size = ((UiRect)UIRoot.Current.GetLayerObject(4)!.Transform).Rect.Size;
        Assert.Equal(new Vector2(canvasWidth, canvasHeight), size);
    }

    [Fact]
    public void The_root_has_ten_layers_over_each_other()
    {
        // Layers run from 0 to 9 with sorting orders from 0 to 900, and a number outside gives nil
        // instead of an error. A second root has no layers of its own and must not replace
        // Instance. ClosePanel has to accept nil.
        Run("""
            local root = UI.UIRoot.Instance
            for i = 0, 9 do
                local canvas = root:GetLayerCanvas(i)
                assert(canvas.SortingOrder == i * 100 and canvas.SortingLayerName == 'UI' .. i)
                assert(root:GetLayerObject(i).Layer == GameDefines['LayerUI' .. i])
                assert(canvas.OverrideSorting and root:GetLayerPanels(i).Count == 0)
            end
            assert(root:GetLayerObject(10) == nil and root:GetLayerPanels(-1) == nil)
            assert(root:GetReservedObject() == nil)
            assert(UI.UIRoot.New():GetLayerObject(3) == nil and UI.UIRoot.Instance == root)
            root:ClosePanel(nil)
            """);
    }
}
