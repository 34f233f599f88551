/*
 * Looks for traces that scripts leave behind in panels that are opened again later. Each round
 * opens the same six panels, describes them in full, lets scripts and simulated players change
 * them at random, and closes them. The description must equal that of the first round, and every
 * hundredth round the names of the objects left over must equal those after round 0. A second test
 * does the same for callbacks on parts that were never shown. Both end in FindWhatIsLeft, which
 * fails if a script function survives.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>
/// The script keeps its state in the globals list, log, head and held, and is driven from C# in the
/// order begin, isReady, change, finish. Callbacks that panels receive are made by again(panel),
/// which picks another random change when it is called, so a change can set off more changes in the
/// middle of an event. Each one is entered in held, whose weak keys let it disappear once nothing
/// else refers to it.
/// </summary>
public sealed class PanelReuseTests : PanelWorld
{
    /// <summary>Scripts do what they like with panels and everything on them, and close them at any moment.</summary>
    const string Game = """
        local r, names = math.random, { 'box', 'plain', 'shop', 'soft', 'inn', 'broken' }
        local root = UI.UIRoot.Instance
        local function any() return Vector3.New(r(-300, 300), r(-300, 300), r(-3, 3)) end
        local function colour() return Colour.New(r(), r(), r(), r()) end
        local function line() return Engine.AnimationCurve.Linear(0, r(), r() + 0.1, r(9)) end
        local function destroy(it)
            if r(2) == 1 then Engine.EngineObject.Destroy(it) else Engine.EngineObject.DestroyNow(it) end
        end
        local function bound(panel, class)
            local found, count = panel.viewObject:ComponentsBelow(class.BoundType(), true)
            return count > 0 and found:Get(r(0, count - 1)) or nil
        end
        local changes

        -- What panels hold of the scripts, until it is collected.
        held = setmetatable({}, { __mode = 'k' })
        local function again(panel)
            local function call() pcall(changes[r(#changes)], panel) end
            held[call] = true
            return call
        end
        local function part(change)
            return function(panel)
                local found = panel.viewObject.Transform
                while found.ChildCount > 0 and r(4) > 1 do found = found:GetChild(r(0, found.ChildCount - 1)) end
                change(found, found.SceneObject, panel)
            end
        end
        local function component(class, change)
            return function(panel)
                local found = bound(panel, class)
                if found then change(found, panel) end
            end
        end
        local function added(class, change)
            return part(function(_, it)
                local made = it:AddComponent(class.BoundType())
                if change and made then change(made) end
            end)
        end
        local atlases, sprites = { 'shapes', 'icons', 'nowhere' }, { 'red', 'green', 'coin', 'nothing' }
        changes = {
            function(p) p.panel:Hide() end,
            function(p) p.panel:Show() end,
            function(p) close(p) end,
            function(p) p.panel:Load() end,
            function(p) p.panel:LoadGroupReferences(p.viewObject, again(p)) end,
            function(p) root:SetLayerInfo(p.panel, r(0, 9), r(0, 9)) end,
            function(p) root:BindPanelView(p.panel) end,
            function(p) root:AddLateFrameEvent(p.panel) end,
            function(p) p.OnLateFrame = again(p) end,
            function(p) p.OnLoaded = again(p) end,
            function(p) p.OnReload = again(p) end,
            function(p) p.OnResourcesLoaded = again(p) end,
            function(p) p.viewObject:SetActive(r(2) == 1) end,
            function(p) p.panel:LoadTemplate('test/' .. names[r(#names)], function(template)
                local parent = p.viewObject.Transform
                Engine.EngineObject.Copy(template).Transform:SetParent(parent, false)
            end) end,
            component(UILib.Image, function(it, p) p.panel:SetSprite(it, atlases[r(3)], sprites[r(4)]) end),
            component(UILib.Image, function(it, p)
                p.panel:SetSpriteWithCallback(it, atlases[r(3)], sprites[r(4)], again(p))
            end),
            component(UILib.Image, function(it) it.FillAmount = r() it.Kind = r(0, 3) end),
            component(UILib.RawImage, function(it, p)
                p.panel:SetTextureWithCallback(it, 'photos', 'lake', again(p))
            end),
            component(UILib.RawImage, function(it) it.Texture = nil end),
            component(UILib.Text, function(it, p) p.panel:SetStaticFontWithCallback(it, 'digits', again(p)) end),
            component(UILib.Text, function(it, p) p.panel:SetDynamicFontWithCallback(it, 'digits', again(p)) end),
            component(UILib.Text, function(it) it.Text = string.rep('word ', r(9)) it.FontSize = r(9, 40) end),
            component(Engine.UI.Graphic, function(it) it.Colour = colour() end),
            component(Engine.UI.Graphic, function(it) it.RaycastTarget = r(2) == 1 end),
            component(Engine.UI.Graphic, function(it) it.Enabled = false end),
            component(Engine.UI.Selectable, function(it) it.Interactable = false end),
            component(UILib.Toggle, function(it, p)
                UI.ToggleLuaListener.Get(it).onValueChanged = again(p)
                it.IsOn = true
            end),
            component(UILib.InputField, function(it, p) UI.InputFieldLuaListener.Get(it).onValueChanged = again(p) end),
            component(UILib.Slider, function(it) it.Value = r() end),
            component(UILib.InputField, function(it) it.Text = 'beer' end),
            component(UILib.ScrollRect, function(it, p)
                local list = it.SceneObject:AddComponent(UI.UIVirtualList.BoundType())
                if list == nil then return end
                list.scrollRect, list.content, list.goItemPrefab = it, it.Content, p.viewTable.guest
                list.arrangement, list.displayLine, list.cellWidth, list.cellHeight = 1, 6, 100, 40
                list.onInitializeItem = function() if r(20) == 1 then again(p)() end end
                p.list = list
                list:Init(r(0, 100))
            end),
            part(function(_, it, p)
                p.listener = UI.ClickLuaListener.Get(it)
                p.listener.onClick = again(p)
                UI.UIUtil.SimulateClick(it)
            end),
            part(function(_, it, p)
                p.events = UI.EventLuaListener.Get(it)
                p.events.onSelect = again(p)
            end),
            added(UI.PostUIGrayMaterial), added(UI.PostUIDiscolorMaterial, function(it) it:SetScale(r()) end),
            added(UI.PostUIFrostedGlassMaterial), added(UI.PostUIDissolveMaterial, function(it) it:SetFloatA(r()) end),
            added(UI.PostUILinearDodgeMaterial, function(it) it:Flash(r()) end),
            component(UI.BasePostUIMaterial, function(it) it:SetEnabled(r(2) == 1) end),
            added(UI.TextOutline), added(UILib.TextBoldEffect), added(UILib.GraphicFlipEffect),
            added(UILib.ImageMirror),
            added(UI.UIClipper), added(UI.UIDepth, function(it) it:SetDepth(r(0, 1), 'UI3', r(99)) end),
            added(UILib.VerticalLayoutGroup), added(UILib.ContentSizeFitter),
            added(Engine.UiGroup, function(it) it.Alpha = r() end),
            added(UI.UIRichText, function(it)
                local one, two, three, four, five = colour(), colour(), colour(), colour(), colour()
                it:AddText(one, 'rich', 20, true, false, true, true, true, true, two, 1, three, 1, 1, four, five)
                it:AddNewline()
                it:Build()
            end),
            part(function(it) it.LocalScale = any() end),
            part(function(it) it.LocalPosition = any() end),
            part(function(_, it) it:SetActive(r(2) == 1) end),
            part(function(_, it) it.Name = 'renamed' end),
            part(function(_, it) it.Layer = r(0, 31) end),
            part(function(_, it) destroy(it) end),
            part(function(it) Engine.SceneObject.New('Badge').Transform:SetParent(it) end),
            part(function(it, _, p) it:SetParent(p.viewObject.Transform) end),
            part(function(it) UIFollowTarget.Follow(it, head.Transform, r(2) == 1) end),
            part(function(it, object)
                local text = UIMeshText.Create(object)
                text.AtlasName, text.TextLen = 'shapes', '35'
                text.Text = 'redgreen'
            end),
            component(UIMeshText, function(it, p)
                p.hud = HUDText.AttachSimple(it.SceneObject, r() / 3, line(), line(), line(), line(), again(p))
            end),
            component(HUDText, function(it) it:Replay() end),
            component(Engine.UiRect, function(it) it:LocalMoveX(r(100), r()) end),
            function() destroy(head) head = Engine.SceneObject.New('head') end,
        }

        -- The first time all of it stays in memory.
        function begin()
            log, list = {}, {}
            head = Engine.SceneObject.New('head')
            head.Transform:LocalMoveX(9, 1)
            for i, name in ipairs(names) do
                list[i] = open(name, i, { isResident = not isOld, progressive = name ~= 'plain' and r(3) == 1 })
            end
            isOld = true
        end

        function isReady()
            local noted = table.concat(log, ' ')
            for _, name in ipairs(names) do
                if not (noted:find(name .. ':loaded') and noted:find(name .. ':resources')) then return false end
            end
            return true
        end

        function change()
            for _ = 1, r(12) do pcall(changes[r(#changes)], list[r(#list)]) end
        end

        function finish()
            for _, panel in ipairs(list) do
                if r(9) == 1 then pcall(destroy, panel.viewObject) end
                close(panel)
            end
            destroy(head)
            list = nil
        end
        """;

    /// <summary>Places in lists, and the clock.</summary>
    static readonly string[] Passing = ["slot", "treePlace", "LoopIndex", "blinksSince"];

    /// <summary>
    /// The seed is fixed, so Disturb gets the same sequence of numbers in every run.
    /// </summary>
    readonly Random random = new(1);

    /// <summary>20,000 rounds in a long run.</summary>
    [Fact]
    public void Nothing_that_scripts_did_reaches_the_next_panel()
    {
        Install();
        // An empty scene that Disturb can switch to while panels are open.
        Scenes.Provide("elsewhere", static () => { });
        Run(Game);
        var rounds = Endurance.Choose(200, 20_000);
        var (first, objects) = ("", "");
        for (var round = 0; round < rounds; round++)
        {
            // In the first round isOld is nil, so the panels are opened as resident; from then on
            // they are not. Apart from 'plain', a panel is opened as progressive about one time in
            // three, and it must look the same either way.
            Run("begin()");
            // isReady reads the log without emptying it, and wants both notes of each name,
            // 'broken' included. WaitFor would not do here, because it takes the notes away and
            // looks just at the last one.
            Resources.RunUntil(() => Step() && Get<bool>("isReady()"));
            Step(2);
            // Taken before this round's changes, so a difference comes from what earlier rounds
            // left in reused panels, templates or the root.
            var seen = DescribeAll();
            if (round == 0)
                first = seen;
            Assert.Equal(first, seen);

            // One call makes 1 to 12 changes, each on a random panel and inside pcall, so a change
            // that fails, say on a destroyed view, does not stop the others.
            Run("change()");
            // Between none and four disturbances.
            for (var i = random.Next(5); i > 0; i--)
                Disturb();
            // Both run in one script, so the last changes get no frame to settle before the panels
            // close. About one view in nine is destroyed before its panel is closed, which
            // ClosePanel has to bear.
            Run("change() finish()");
            // Disturb may have left the button down, and the next round must not begin with a
            // press or a drag.
            Release();
            // Outside the screen the pointer lies over no part, so none of the next panels is
            // described in its hovered state.
            MoveTo(-5, -5);
            // Leftovers are looked for in rounds 0, 100, 200 and so on; the other rounds end here.
            if (round % 100 != 0)
                continue;
            // What is left after round 0 is the measure for later rounds, since the resident
            // panels of that round stay in memory for good reason. A single extra Badge or copied
            // template would change the list.
            var left = FindWhatIsLeft();
            if (round == 0)
                objects = left;
            Assert.Equal(objects, left);
        }
    }

    /// <summary>
    /// Each function made by hold refers to the panel table, and the table refers to the listener,
    /// list or text that holds the function. Such a ring runs through both the scripts and .NET,
    /// and must come apart when the panel closes.
    /// </summary>
    [Fact]
    public void Functions_end_with_parts_that_were_never_shown_and_with_panels_that_are_closed()
    {
        Install();
        // The local copy of panel matters: the functions hold the table itself, not the global
        // name, which is set to nil later.
        Run("""
            panel = open('inn', 4)
            held = setmetatable({}, { __mode = 'k' })
            function hold(name)
                local panel = panel
                local function call() return panel, name end
                held[call] = name
                return call
            end
            """);
        // One panel notes twice, once for its resources and once for being loaded.
        Resources.RunUntil(() => Step() && Get<bool>("#log == 2"));
        // The components are added to the guest, a part that has not been shown, so their clean-up
        // cannot count on their having been active. The panel is closed before it is asked to load
        // pictures for a copy of its view, and that copy is destroyed in the same frame, so the
        // function 'pictures' may have nobody left to be called for.
        Run("""
            local hidden = panel.viewTable.guest
            panel.toggle = hidden:AddComponent(UILib.Toggle.BoundType())
            panel.listener = UI.ToggleLuaListener.Get(hidden)
            panel.listener.onValueChanged = hold('toggle')
            panel.list = hidden:AddComponent(UI.UIVirtualList.BoundType())
            panel.list.onInitializeItem = hold('list')
            panel.text = HUDText.AttachSimple(hidden, 1, nil, nil, nil, nil, hold('text'))
            local view = Engine.EngineObject.Copy(panel.viewObject)
            close(panel)
            panel.panel:LoadGroupReferences(view, hold('pictures'))
            Engine.EngineObject.Destroy(view)
            panel = nil
            """);
        // The list of names is not needed here; the assert inside the method is the check.
        FindWhatIsLeft();
    }

    /// <summary>What players and the rest of the client do meanwhile.</summary>
    void Disturb()
    {
        // Of 20 equally likely numbers, 0 to 3 press, 4 to 7 release, 8 to 15 click, 16 changes
        // the scene, 17 expires the memory, and 18 and 19 let up to 29 frames pass.
        switch (random.Next(20))
        {
            // Press and Release come apart here, so a Click that follows a lone Press moves the
            // pointer with the button down, which is a drag.
            case < 4:
                Press();
                break;
            case < 8:
                Release();
                break;
            case < 16:
                Click(random.Next(1280), random.Next(720));
                break;
            case 16:
                Scenes.Load("elsewhere");
                break;
            case 17:
                // A time far ahead makes everything that nobody holds run out at once, while
                // panels are still open.
                Manager.Expire(GameClock.RealTime + 1000);
                break;
            default:
                Step(random.Next(30));
                break;
        }
    }

    /// <summary>Names of all objects; no function of the scripts is left at all.</summary>
    string FindWhatIsLeft()
    {
        // Sixty frames are one second at the capture rate of 60, time for delayed work such as
        // Destroy and short movements to end before counting.
        Step(60);
        Manager.Expire(GameClock.RealTime + 1000);
        // Scripts hold .NET objects and .NET objects hold script functions. What one collector
        // frees may be the last thing that kept something alive on the other side, so the
        // collectors take turns three times, with finalizers finished in between.
        for (var i = 0; i < 3; i++)
        {
            Scripts.CollectGarbage();
            Scripts.Collect();
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }

        // Entries of held go away when their function is collected, so an empty table means that
        // nothing in the engine or the scripts still refers to one.
        Assert.True(Get<bool>("next(held) == nil"));
        // Sorted, because the order in which objects are listed does not matter; the same name
        // appears as often as there are objects of that name.
        return string.Join(' ', Runtime.Current.Objects.All<SceneObject>().Select(static left => left.Name).Order());
    }

    /// <summary>The whole UI, and what a player would touch.</summary>
    static string DescribeAll()
    {
        var text = new StringBuilder();
        Describe(text, UIRoot.Current.GetCanvas()!.SceneObject);
        // Columns from 100 to 1180 and rows from 100 to 700 make 10 x 11 = 110 points. Each gives
        // a line with the names of its hits in the order of RaycastAll, or an empty line, so a
        // part that wrongly blocks touches, or lies in another order, shows up even if its fields
        // look right.
        for (var x = 100; x < 1280; x += 120)
        {
            for (var y = 100; y < 720; y += 60)
            {
                var hits = UIUtil.RaycastAll(new Vector2(x, y));
                text.AppendJoin(' ', hits.Select(static hit => hit.SceneObject!.Name)).AppendLine();
            }
        }

        return text.ToString();
    }

    /// <summary>
    /// Goes depth first and enters inactive children too, so that a hidden part with a changed
    /// field is found before anybody shows it.
    /// </summary>
    static void Describe(StringBuilder text, SceneObject part)
    {
        text.AppendLine($"{part.Name} {part.OwnActive} {part.Layer}");
        foreach (var component in part.Components<Component>())
            Describe(text, component);
        for (var i = 0; i < part.Transform.ChildCount; i++)
            Describe(text, part.Transform.GetChild(i).SceneObject);
    }

    /// <summary>All fields, down to the private ones.</summary>
    static void Describe(StringBuilder text, Component component)
    {
        text.Append(component.GetType().Name);
        // Reflection does not return private fields of base types, so each type on the way up to
        // EngineObject is asked for those it declares itself. Names are matched by containing a
        // word of Passing, which also covers the hidden field behind a property such as LoopIndex.
        for (var type = component.GetType(); type != typeof(EngineObject); type = type.BaseType!)
            foreach (var field in type.GetFields(
                BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (!Passing.Any(field.Name.Contains))
                    text.Append($" {field.Name}={Text(field.GetValue(component))}");
        // The mesh shows what is really drawn, even when the fields agree. Positions are rounded
        // to whole units, so tiny differences in arithmetic do not count.
        if (component is CanvasRenderer renderer)
            foreach (var corner in renderer.Mesh.Vertices)
                text.Append($" {corner.Position:0} {corner.Colour}");
        text.AppendLine();
    }

    /// <summary>
    /// Gives values a form that is equal for equal panels, though the objects behind them are new
    /// each round. Engine objects are known by name, and one for which OrNull gives null reads like
    /// an empty field. A collection is its count, so a list of three becomes "3". Anything else is
    /// its type name, which is enough to tell a forgotten callback from none. Strings come before
    /// collections, and the invariant culture keeps numbers alike on all machines.
    /// </summary>
    static string? Text(object? value) => value switch
    {
        null => null,
        EngineObject target => target.OrNull()?.Name,
        string or ValueType => Convert.ToString(value, CultureInfo.InvariantCulture),
        ICollection list => $"{list.Count}",
        _ => value.GetType().Name,
    };
}
