/*
 * Checks that a model handed out again shows no trace of what scripts did to its earlier entity. A
 * Lua script defines begin, change and finish, and the C# loop drives them. In each round ten
 * entities are spawned and put into the same state, Describe writes their object trees as text,
 * and that text must equal the text of the first round. Only then do random changes run and the
 * entities get released, so the damage of one round is what the next round is tested against. Sets
 * of models and object counts show that models really were used again and that nothing piles up.
 */
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class EntityReuseTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    /// <summary>Scripts do what they like with entities that ride on, hold and hide each other.</summary>
    const string Game = """
        local r, names = math.random, { 'hero', 'stag', 'gloomcap', 'coin', 'chest', 'sword', 'knight', 'mage', 'cart', 'swarm' }
        local kinds = { 0, 8, 3, 5, 4, 7, 1, 2, 8, 10 }
        local hand = EffectAttachInfo.New()
        hand:Set(1, 'bind_hand_r', Vector3.New(0, 0, 0))
        local function any() return Vector3.New(r(-3, 3), r(0, 2), r(-3, 3)) end
        local function part(change)
            return function(e)
                local found = e:GetModelTransform()
                while found and found.ChildCount > 0 and r(4) > 1 do found = found:GetChild(r(0, found.ChildCount - 1)) end
                if found then change(found, found.SceneObject) end
            end
        end
        local function component(kind, change)
            return part(function(_, it)
                local found = it:FindComponentBelow(Engine[kind].BoundType())
                if found then change(found) end
            end)
        end
        local changes = {
            function(e) e:SetScale(r() * 3) end,
            function(e) e:SetMoveDirection(any()) end,
            function(e) e:SetLocalEulerAngles(any()) end,
            function(e) e:SetDirection(r(360)) end,
            function(e) e:SetTurnSpeed(r(90)) end,
            function(e) e:SetBlobShadow(r(2) == 1) end,
            function(e) e:SetBlobShadowScale(r(3)) end,
            function(e) e:SetHidden(r(2) == 1) end,
            function(e) e:SetAlpha(r()) end,
            function(e) e:SetAlphaByPropertyBlock(r()) end,
            function(e) e:SetMaterialColor('_Color', Colour.New(r(), r(), r(), 1)) end,
            function(e) e:RestoreMaterials() end,
            function(e) e:SetRenderQueue(r(2000, 3000)) end,
            function(e) e:SetTimedShaderFloat(r()) end,
            function(e) e:StartMaterialPulse(r(), r(), r(4)) end,
            function(e) e:StartColorFlash(r(), r(), Colour.New(r(), r(), r(), 1), Colour.New(r(), r(), r(), 1)) end,
            function(e) e:StartFlash(Colour.New(r(), r(), r(), 1), Colour.New(r(), r(), r(), 1), r()) end,
            function(e) e:StartFadeOut(r(), r(), r(), function() e:SetAlpha(r()) end) end,
            function(e) e:StartWaveFade(r(), r(), r(0, 1), function() e:SetHidden(true) end) end,
            function(e) e:StartDissolve(r(), 0, 1, Vector4.New(0, 0, 0, 0), 'effect/crumble.mat.ab', nil) end,
            function(e) e:SetMotionGhost(r(2) == 1, Colour.New(r(), r(), r(), 1), r() / 9, r(0, 9), r()) end,
            function(e) e:StopMotionGhost() end,
            function(e) e:StartSkillGhost(r(), r(3), r(), r(), r() / 9, r()) end,
            function(e) e:StartGenGuLight('head#hips#foot_l', 'a', 'b', 'c', 'd', 'e', r(), r(0, 3), r(3)) end,
            function(e) e:SetGenGuLightStep(r(4)) end,
            function(e) e:SetHighlightColor(Colour.New(r(), r(), r(), 1)) end,
            function(e) e:DisableHighlight() end,
            function(e) e:EnableWeaponTrail() end,
            function(e) e:SetLayer(r(8, 20)) end,
            function(e) e:SetLayer(GameDefines.LayerEntityEffectFixed) end,
            function(e) e:PlayAnimation('attack', r(0, 2), r(0, 2), 0, r(0, 1)) end,
            function(e) e:SetAnimationSpeed(r() * 2) end,
            function(e) e:SetAnimatorEnabled(r(2) == 1) end,
            function(e) e:SetColliderSize(any()) end,
            function(e) e:SetLocalBounds(any(), any()) end,
            function(e) e:SetUpdateWhenOffscreen(true) end,
            function(e) e:SetFollowGroundSlope(r(2) == 1) end,
            function(e) e:ShowOnlyChild(r(2) == 1 and 'm_hero' or 'nobody') end,
            function(e) e:EnablePhysics() end,
            function(e, other) e:AttachTo(other, any()) end,
            function(e, other) e:AttachToBone(hand, other) end,
            function(e) e:Detach() end,
            function(e) e:ResetAttachOffset() end,
            function(e) e:SetRidersTurnSeparately(r(2) == 1) end,
            function(e) e:SetLocalPosition(r(9), r(9), r(9)) end,
            function(e) e:Rotate(any(), r(360), r(0, 1)) end,
            function(e) e:SetColliderCenter(any()) end,
            function(e) e:SetSkinQuality(r(0, 4)) end,
            function(e) e:SetSkinnedRenderersHidden(r(2) == 1) end,
            function(e) e:SetTextureScaleOffset('_Texture', Vector2.New(r(), r()), Vector2.New(r(), r())) end,
            function(e) e:SetShader(nil) end,
            function(e) e:SetSkinnedShader(nil) end,
            function(e) e:StartBlink() end,
            function(e) e:SetLayerSkippingMarked(r(8, 20)) end,
            function(e) e:AddComponentByName('MonoVisible', r(2) == 1) end,
            function(e)
                local badge = Engine.SceneObject.New('Badge')
                if not e:AttachNode(hand, badge) then Engine.EngineObject.Destroy(badge) end
            end,
            function(e) e:ShowGroundProjector(r(3), 1, 5, 0, Colour.New(1, 1, 1, 1), 1, any()) end,
            function(e) e:CrossFade('run', r()) end,
            function(e) e:AddAnimationCallback('attack', function() e:SetScale(2) end, r(0, 2), r(), r(2) == 1) end,
            function(e) e:SetPendingAnimation('run') end,
            function(e) e:ApplyDirectionYaw() end,
            function(e) if r(9) == 1 then e:InitFromTemplate(e:GetManagerId(), nil) end end,
            function(e) e:Reinit(r(9), 2, 'model/m_hero', nil, true) end,
            function(e) e:SetScale(10 ^ r(-30, 30)) end,
            function(e) e:SetPositionXYZ(10 ^ r(30), 0, 0) end,
            part(function(it) it.LocalScale = any() end),
            part(function(it) it.LocalPosition = any() end),
            part(function(_, it) it:SetActive(r(2) == 1) end),
            part(function(_, it) it.Name = 'renamed' end),
            part(function(_, it) it:AddComponent(MonoVisible.BoundType()) end),
            part(function(it) Engine.SceneObject.New('Name plate').Transform:SetParent(it) end),
            part(function(it) if it.ChildCount > 0 then Engine.EngineObject.Destroy(it:GetChild(0).SceneObject) end end),
            component('Renderer', function(it) it.Enabled = false end),
            component('Renderer', function(it) it.SortingOrder = r(9) end),
            component('Renderer', function(it) it.Material.RenderQueue = r(3000) end),
            component('Animator', function(it) it.Speed = r(3) it:SetBool('loop', true) end),
        }
        function begin()
            for _, gone in ipairs(list or {}) do changes[r(#changes)](gone, gone) end
            ready, list = {}, {}
            for i, name in ipairs(names) do list[i] = spawn(name, kinds[i], i) end
        end
        function change()
            for _ = 1, r(12) do changes[r(#changes)](list[r(#list)], list[r(#list)]) end
        end
        function finish()
            for i = #list, 2, -1 do
                local other = r(i)
                list[i], list[other] = list[other], list[i]
            end
            for _, entity in ipairs(list) do entity:Release() end
        end
        """;

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so each test has its own world, while
    /// the EntityGame of the fixture is shared by the class.
    /// </summary>
    readonly EntityWorld world = new(game);

    public void Dispose() => world.Dispose();

    /// <summary>10,000 rounds in a long run.</summary>
    [Fact]
    public void Nothing_that_scripts_did_reaches_the_next_entity()
    {
        // Runs once. The tables and helper functions are locals that the three global functions
        // keep hold of, so later scripts can call begin, change and finish by name.
        world.Run(Game);
        // The first number is for ordinary runs, the second for long ones. The limits below are
        // worked out from it, so they hold for both.
        var rounds = Endurance.Choose(150, 10_000);
        string? first = null;
        var level = 0;
        // Collects the distinct models over all rounds. A model that is used again is added only
        // once, which is what the check on models.Count relies on.
        var models = new HashSet<SceneObject>();
        for (var round = 0; round < rounds; round++)
        {
            // Before it spawns anything, begin also runs one random change on each entity released
            // in the round before. Calls through such old handles must not reach a model that now
            // belongs to another entity. In the first round list is still nil, so nothing is
            // changed.
            world.Run("begin()");
            // Models arrive some frames after the spawn. The entities can't be compared before all
            // of them have theirs.
            world.RunUntil("#ready == #list");
            // Gives each entity the same shadow, place and direction, so that any difference in
            // the text comes from something left over.
            world.Run("for _, e in ipairs(list) do e:SetBlobShadow(true) e:SetPositionXYZ(1, 0, 1) e:SetDirection(90) end");
            world.Frames(1);
            var text = new StringBuilder();
            for (var i = 1; i <= world.Get<int>("#list"); i++)
            {
                models.Add(world.ModelOf($"list[{i}]"));
                // The order of list is the order of the names, whatever order the models came in,
                // so the texts of two rounds line up.
                Describe(text, world.ModelOf($"list[{i}]"));
            }

            // The first round is described before any change has run, so its text shows untouched
            // models and serves as the measure for all later rounds.
            first ??= text.ToString();
            Assert.Equal(first, text.ToString());

            // Makes one to twelve random changes. The second entity is drawn independently and can
            // be the same as the first, so an entity may also be attached to itself.
            world.Run("change()");
            // Lets fades, ghosts and animation callbacks get under way, so that the release also
            // meets effects that are half done.
            world.Frames(2);
            // No frame passes between these changes and the release, so they must be undone before
            // they ever took effect in a frame. The list is shuffled first: a rider is released
            // sometimes before and sometimes after what carries it.
            world.Run("change() finish()");
            // Counted once, after a tenth of the rounds, when caches have had time to fill: round
            // 15 of 150.
            if (round == rounds / 10)
                level = CountObjects();
            // Rounds 0, 25, 50 and so on also throw idle things out, so models come both from the
            // cache and from a new load.
            if (round % 25 == 0)
                ChangeScene();
        }

        // Ten entities live at once and need ten models. With 150 rounds there are 1500 spawns and
        // at most 1350 models allowed, so at least a tenth of the spawns must have got a used one.
        Assert.InRange(models.Count, 10, rounds * 10 * 9 / 10);
        // Random changes make the count swing, hence the factor of two. A leak in each round would
        // go far beyond it.
        Assert.InRange(CountObjects(), 0, 2 * level);

        static void ChangeScene()
        {
            TemplateFactoryManager.Current.AgeIdleTemplates();
            TemplateFactoryManager.Current.ExpireCachedInstances();
        }

        // Materials are counted too, because a copy made for one entity can outlive the object
        // that it was made for.
        static int CountObjects() =>
            Runtime.Current.Objects.All(typeof(SceneObject)).Count + Runtime.Current.Objects.All(typeof(Material)).Count;
    }

    /// <summary>Without what animations move.</summary>
    static void Describe(StringBuilder text, SceneObject part)
    {
        // Writes one line for each part, parents before children. Positions are left out, and
        // scales are rounded so that tiny float differences don't count.
        text.Append($"{part.Name} {part.OwnActive} {part.Layer} {part.Transform.LocalScale:0.00}");
        // A component that a script added, such as MonoVisible, shows up here as one more name.
        foreach (var component in part.Components<Component>())
            text.Append($" {component.GetType().Name}");
        // Rotation is written only where the Animator sits, since the parts below are turned by
        // the clips. Whole degrees are enough to notice a wrong direction.
        if (part.FindComponent<Animator>() is { } animator)
            text.Append($" {part.Transform.EulerAngles:0} {animator.Enabled} {animator.Speed}");
        if (part.FindComponent<BoxCollider>() is { } box)
            text.Append($" {box.Enabled} {box.Size:0.00}");
        if (part.FindComponent<Renderer>() is { } renderer)
        {
            text.Append($" {renderer.Enabled} {renderer.HasPropertyBlock()} {renderer.SortingOrder}");
            // The instance id tells a shared material from a copy with equal values, so a copy
            // left on the renderer fails the comparison.
            foreach (var material in renderer.SharedMaterials)
                text.Append($" {material.InstanceId()} {material.RenderQueue}");
        }

        if (part.FindComponent<SkinnedMeshRenderer>() is { } skin)
            text.Append($" {skin.UpdateWhenOffscreen} {skin.LocalBounds.Size:0.00}");
        text.AppendLine();
        // Children are taken by index, switched off or not, so a badge or name plate left behind
        // adds a line and a destroyed child lacks one.
        for (var i = 0; i < part.Transform.ChildCount; i++)
            Describe(text, part.Transform.GetChild(i).SceneObject);
    }
}
