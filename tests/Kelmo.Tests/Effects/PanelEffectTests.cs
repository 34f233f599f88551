/*
 * Opens a panel from a script, hangs an effect on it and reads the drawn screen to see whether the
 * effect lies in front. The paper is plain blue, so red in a pixel column means that something of
 * the effect is visible there. The panel's OnLoaded starts the effect, whose mOnStart then moves
 * the node below the seal and sorts it one above the panel.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class PanelEffectTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>
    /// The paper fills the whole panel, so an effect sorted below it would be hidden wherever it
    /// lies.
    /// </summary>
    const string View = """
        { "name": "letter", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] }, "bind": ["seal"], "children": [
          { "name": "paper", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] },
            "components": [{ "type": "UILib.ColorGraphic", "Colour": "#000080" }] },
          { "name": "seal", "rect": { "size": [80, 80] } }] }
        """;

    /// <summary>A lamp on the left, one that is off, and a ribbon on the right.</summary>
    const string Effect = """
        { "name": "wax", "children": [
          { "name": "lamp", "position": [-1, 0, 0], "components": [
            { "type": "ParticleSystem", "StartSpeed": 0, "EmissionRate": 100 },
            { "type": "ParticleRenderer", "Materials": ["@effect/spark.mat.json"] }] },
          { "name": "spare", "active": false, "components": [{ "type": "ParticleRenderer" }] },
          { "name": "edge", "components": [
            { "type": "MeshRenderer", "Materials": ["@effect/blade.mat.json"] },
            { "type": "Kelmo.NcTrailTexture", "m_fLifeTime": 9, "m_TipAxis": "AXIS_UP" }] }] }
        """;

    /// <summary>As docs/effects.md says.</summary>
    const string Play = """
        function show(panel, view)
            local wish = SceneEffectParams.New()
            wish:Reset()
            wish.mEffectName, wish.mPlayMode, wish.mLoadScope = 'wax', 2, 2

            local effect = SceneEffectPool.Instance():Get()
            wish.mOnStart = function()
                local node, seal = effect:GetNode(), view.seal.Transform
                node.Transform:SetParent(seal, false)
                node.Transform.LocalPosition = Vector3.New(0, 0, -50)
                node.Transform.LocalScale = Vector3.New(100, 100, 100)
                effect:SetLayer(seal.SceneObject.Layer)
                node:AddComponent(UI.UIDepth.BoundType()):SetDepth(1, 'UI1', panel.panel:GetSortingOrder() + 1)
            end
            effect:Play(wish)
            return effect
        end

        panel = { isLayered = true, isResident = false, isCached = false, viewPath = 'test/letter', viewTable = {} }
        function panel.OnLoaded()
            local root = UI.UIRoot.Instance
            root:SetLayerInfo(panel.panel, 1)
            UI.UISceneObjectUtil.SetParent(panel.viewObject, root:GetLayerObject(1))
            root:BindPanelView(panel.panel)
            panel.viewObject:SetActive(true)
            panel.panel:Show()
            effect = show(panel, panel.viewTable)
        end
        UI.UIRoot.Instance:OpenPanel(panel)
        """;

    [Fact]
    public void An_effect_lies_on_its_panel_from_its_first_frame_on() => engine.Run(() =>
    {
        // Both files have to be written before the effect is loaded and the panel opened, as these
        // find them by name.
        game.Write("ui/view/test/letter.json", View);
        game.Write("effect/wax.json", Effect);
        using var world = new EffectWorld(game);
        ProjectLayers.Fill();
        Runtime.Current.Rendering.ScreenSize = (640, 360);
        UIRoot.Current.Init();
        world.Load("wax");
        world.Run(Play);
        // The script may have its `effect` before the start is through. The depth component is the
        // last thing that mOnStart adds, so its presence tells that the node is in place.
        world.RunUntil("effect ~= nil and effect:GetNode():FindComponent(UI.UIDepth.BoundType()) ~= nil");
        for (var i = 0; i < 20; i++)
        {
            // The ribbon is drawn along the way that its edge has gone: 20 steps of 0.1 take it
            // two units to the right.
            world.NodeOf("effect").Transform.Find("edge")!.LocalPosition += new Vector3(0.1f, 0, 0);
            world.Frames(1);
        }

        var screen = Runtime.Current.Rendering.ReadScreen();
        // The lamp lies one unit left of the centre at 320, which is 50 pixels here, so at 270.
        // The ribbon sweeps from 320 towards 420 and crosses 370. Column 100 has bare paper and
        // proves that red is not found everywhere.
        Assert.Equal((false, true, true), (IsSeenAt(100), IsSeenAt(270), IsSeenAt(370)));
        // The spare part was off when the depth was set and keeps its order of 0.
        Assert.Equal(0, world.NodeOf("effect").Transform.Find("spare")!.FindComponent<Renderer>()!.SortingOrder);

        // The paper has no red.
        bool IsSeenAt(int x) => Enumerable.Range(0, screen.Height).Any(y => screen[x, y].R > 0.1f);
    });
}
