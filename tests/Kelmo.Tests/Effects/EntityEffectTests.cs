/*
 * Checks effects that belong to an entity: how they follow it or its bones, when they end, and how
 * many a fight may show. The test framework makes a new instance for each case, so the constructor
 * gives every case a fresh world with two characters, known to scripts as hero and other, while
 * the game fixture is shared by the class. A test adds effects by script, lets frames pass and
 * then reads the scene nodes directly, since positions are only up to date after a frame.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class EntityEffectTests : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world;

    public EntityEffectTests(EntityGame game)
    {
        world = new EffectWorld(game);
        world.Load("turned", "brief", "hit");
        world.Run("""
            spawn('hero')
            spawn('baker')
            """);
        // Both characters have to be in the list before the next script takes them out of it by
        // index.
        world.RunUntil("#ready == 2");
        world.Run("""
            hero, other = ready[1], ready[2]
            hero:SetPositionXYZ(10, 0, 0)
            other:SetPositionXYZ(0, 0, 5)
            """);
        world.Frames(2);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// What the owner does to an effect that appeared one metre above its place: does it move along, turn along, and which way
    /// does the effect look at first?
    /// </summary>
    public static TheoryData<EffectAttachMode, bool, bool, float> Modes => new()
    {
        { EffectAttachMode.Spawn, false, false, 30 },
        { EffectAttachMode.Follow, true, true, 30 },
        { EffectAttachMode.FollowNoRotation, true, false, 30 },
        { EffectAttachMode.PartFollow, false, false, 30 },
        { EffectAttachMode.BoxColiderTop, true, true, 30 },
        { EffectAttachMode.SpawnNoPerspective, false, false, 30 },
        { EffectAttachMode.FollowNoRotationNoPerspective, true, false, 30 },
        { EffectAttachMode.FollowFixedLocalScale, true, true, 30 },
        { EffectAttachMode.SpawnNoRotation, false, false, 0 },
    };

    /// <summary>
    /// Adds the effect while the hero stands at x = 10 with a yaw of 30 degrees, then moves the
    /// hero to x = 20 and turns it to 90. What the node shows one frame later tells whether it went
    /// along, turned along, or stayed as it was.
    /// </summary>
    [Theory]
    [MemberData(nameof(Modes))]
    public void Modes_differ_in_what_follows(EffectAttachMode mode, bool moves, bool turns, float yaw)
    {
        // Yaw counts from the z axis towards the x axis, so sine and cosine of 30 degrees give a
        // yaw of 30. The odd holes with a quoted brace put plain braces into the text for the
        // script table. The short PartFollowTime is over before the hero moves, which is why
        // PartFollow expects no movement.
        world.Run($"""
            hero:SetMoveDirection(Vector3.New(math.sin(math.rad(30)), 0, math.cos(math.rad(30))))
            effect = add(hero, 'brief', {(int)mode}, {"{"} PartFollowTime = 0.03 {"}"}, '', Vector3.New(0, 1, 0))
            """);
        world.Frames(3);
        var node = world.NodeOf("effect").Transform;
        Assert.Equal((10f, yaw), (Round(node.Position.X), Round(node.EulerAngles.Y)));
        // BoxColiderTop starts from higher up than the hero's place, so only a lower bound is
        // checked; the other modes keep exactly the offset of one metre.
        Assert.True(mode == EffectAttachMode.BoxColiderTop ? node.Position.Y > 1.5f : Round(node.Position.Y) == 1);
        world.Run("""
            hero:SetPositionXYZ(20, 0, 0)
            hero:SetMoveDirection(Vector3.New(1, 0, 0))
            """);
        world.Frames(1);
        Assert.Equal((moves ? 20f : 10f, turns ? 90f : yaw), (Round(node.Position.X), Round(node.EulerAngles.Y)));
    }

    /// <summary>
    /// The last case names a bone the model lacks: the effect is still made, but hangs on the model
    /// itself.
    /// </summary>
    [Theory]
    [InlineData(EffectAttachMode.UserBone, "bind_hand_r", true)]
    [InlineData(EffectAttachMode.UserBoneNoRotation, "bind_hand_r", true)]
    [InlineData(EffectAttachMode.UserBoneFixedZeroRotation, "bind_hand_r", true)]
    [InlineData(EffectAttachMode.UserBoneNoFixedLocalScale, "bind_hand_r", true)]
    [InlineData(EffectAttachMode.UserBone, "third_hand", false)]
    public void Bones_carry_effects(EffectAttachMode mode, string bone, bool isThere)
    {
        world.Run($"effect = add(hero, 'turned', {(int)mode}, nil, '{bone}')");
        world.Frames(2);
        var node = world.NodeOf("effect").Transform;
        Assert.Equal(isThere ? bone : world.ModelOf("hero").Name, node.Parent!.Name);
        if (mode != EffectAttachMode.UserBoneNoRotation)
            return;
        world.Run("effect:SetYaw(40)");
        // Turning the bone by 70 degrees must leave the yaw at the 40 that the script chose.
        world.Get<Transform>($"hero:FindBone('{bone}')").Rotate(0, 70, 0);
        world.Frames(1);
        Assert.Equal(40, Round(node.EulerAngles.Y));

        // It is level in each frame of a blow, also when scripts turn it meanwhile.
        world.Run($"hero:PlayAnimation('attack', 1, 0, 0) effect = add(hero, 'turned', {(int)mode}, nil, '{bone}')");
        // The script has just put a new effect into the variable, so the node has to be fetched
        // again.
        node = world.NodeOf("effect").Transform;
        // Two degrees are added before each of twenty frames, so the loop variable is also the
        // expected yaw, up to 20 * 2 = 40.
        for (var turn = 2; turn <= 40; turn += 2)
        {
            world.Run("effect:RotateY(2)");
            world.Frames(1);
            Assert.Equal(turn, Round(node.EulerAngles.Y));
            Assert.Equal(1, node.Up.Y, 0.0001f);
        }
    }

    [Fact]
    public void Each_kind_has_its_own_end()
    {
        // The three refused calls have no parameters, a mode of 13 and an empty name; each gives
        // nil. The four effects after them differ in Kind, and with it in who ends them.
        world.Run("""
            assert(hero:AddEffect(nil) == nil and add(hero, 'brief', 13) == nil and add(hero, '', 0) == nil)
            anim = add(hero, 'brief', 4, { Kind = 0 })
            lasting = add(hero, 'brief', 4, { Kind = 1 })
            once = add(hero, 'brief', 4, { Kind = 3, Delay = 0.2, OnStart = note 'there' })
            loose = add(hero, 'brief', 4, { Kind = 2 })
            """);
        world.Frames(8);
        // The start callback has already run although the delayed effect is still inactive. Hiding
        // and showing it must not cut the delay short. The effect of kind 2 does not wake by
        // itself as frames pass; it takes the calls to UpdateDelay.
        world.Run("""
            assert(#log == 1 and lasting:GetNode().Active and not once:GetNode().Active and not loose:GetNode().Active)
            once:SetHidden(true)
            once:SetHidden(false)
            assert(not once:GetNode().Active)
            for i = 1, 2 do loose:UpdateDelay() end
            assert(loose:GetNode().Active)
            """);
        world.Frames(6);
        // By now 8 + 6 = 14 frames have passed and the delay is over. Starting another animation
        // ends the effect of kind 0, and a lasting effect cannot be removed as one that plays
        // once.
        world.Run("""
            assert(once:GetNode().Active and anim:GetNode() ~= nil)
            hero:PlayAnimationDirect('idle')
            assert(anim:GetNode() == nil and not hero:RemovePlayOnceEffect(lasting))
            """);
        world.Frames(30);
        world.Run("""
            assert(once:GetNode() == nil and lasting:GetNode().Active)
            hero:SetEffectsHidden(true)
            assert(not lasting:GetNode().Active)
            assert(hero:RemoveStaticEffect(lasting) and not hero:RemoveStaticEffect(lasting))
            add(hero, 'hit', 4, { Kind = 1 })
            add(hero, 'hit', 1, { Kind = 3 }, 'bind_head')
            hero:Release()
            """);
        // The lasting effect was removed, those of kinds 0 and 3 have ended, and both hits went
        // with the hero. That leaves the one of kind 2, which outlives its owner.
        Assert.Equal(1, world.Effects.LiveCount);
    }

    [Fact]
    public void What_is_done_to_an_entity_reaches_no_later_effect()
    {
        // Reads the usual queue before anything is changed, so the test needs no fixed number. The
        // same effect is added again at the end and must not bring 2345 back with it.
        var usual = AddAndReadQueue();
        world.Run("hero:SetRenderQueue(2345)");
        Assert.Equal(2345, ReadQueue());
        world.Run("hero:RemoveStaticEffect(effect)");
        Assert.Equal(usual, AddAndReadQueue());

        int AddAndReadQueue()
        {
            world.Run("effect = add(hero, 'hit', 1, { Kind = 1 })");
            world.Frames(2);
            return ReadQueue();
        }

        int ReadQueue() =>
            world.NodeOf("effect").FindComponentBelow<Renderer>()!.SharedMaterial!.RenderQueue;
    }

    [Fact]
    public void A_bolt_links_two_characters()
    {
        world.Run("""
            bolt = add(hero, 'brief', 1, { Kind = 1 }, 'bind_hand_r')
            bolt:SetLinkTarget(other:FindBone('bind_chest'), Vector3.New(0, 0, 0), Colour.New(1, 0, 0, 1), 0.2, 5, 0.1)
            """);
        // The other character then moves to x = 8, two metres from the hero at x = 10, so the line
        // must reach for the bone's new place and not the one it had when linked.
        world.Frames(3);
        world.Run("other:SetPositionXYZ(8, 0, 0)");
        world.Frames(1);
        var line = world.NodeOf("bolt").FindComponent<LineRenderer>()!;
        Assert.Equal(world.Get<Transform>("hero:FindBone('bind_hand_r')").Position, line.GetPoint(0));
        Assert.Equal(world.Get<Transform>("other:FindBone('bind_chest')").Position, line.GetPoint(line.PointCount - 1));
        Assert.Equal((0.2f, 1f), (line.StartWidth, line.EndColour.R));
        Assert.InRange(line.PointCount, 9, 15);
        // Losing the target must not collapse the line; it keeps its many points.
        world.Run("other:Release()");
        world.Frames(2);
        Assert.InRange(line.PointCount, 9, 15);
        // Zero divided by zero is not a number, so no distance can be worked out from this target,
        // and the line falls back to its two end points.
        world.Run("bolt:SetLinkTarget(Vector3.New(0 / 0, 0, 0))");
        world.Frames(1);
        Assert.Equal(2, line.PointCount);
    }

    /// <summary>Thirty fighters strike several times a second; the player's own strikes are always seen.</summary>
    [Theory]
    [InlineData(0, 10)]
    [InlineData(1, 25)]
    [InlineData(2, 60)]
    public void A_fight_keeps_to_the_budget(int level, short most)
    {
        world.Run($"GraphicsQuality.SetQualityLevel({level})");
        // The profile outlives this test, so its limit is kept here and put back in the finally
        // block, also when an assertion fails.
        var usual = GraphicsQuality.Current.MaxEffectCount();
        GraphicsQuality.Current.CurrentProfile().maxEffectCount = most;
        try
        {
            // With the two from the constructor this makes thirty. The variable fighters refers to
            // the same table as ready, so characters that arrive later appear in it too.
            world.Run("""
                for i = 3, 30 do spawn('hero', 2, i) end
                fighters, own = ready, {}
                """);
            world.RunUntil("#ready == 30");
            for (var frame = 0; frame < 60; frame++)
            {
                // Each fighter strikes every fifth frame, which makes 30 / 5 = 6 strikes a frame.
                // In frame 0 these are fighters 5, 10 and so on to 30; the player's own, number 1,
                // first strikes in frame 4.
                world.Run($$"""
                    for i, fighter in ipairs(fighters) do
                        if (i + {{frame}}) % 5 == 0 then
                            local isOwn = i == 1
                            local strike = add(fighter, 'hit', 4, { Kind = 3, IgnoreBudget = isOwn, LoadScope = 1 })
                            if isOwn then own[#own + 1] = strike end
                        end
                    end
                    """);
                world.Frames(1);
                // The margin of six is the number of strikes that one frame adds.
                Assert.InRange(world.Effects.CountActive, 1, most + 6);
                // Until frame 4 the list is empty and its last entry is nil, which counts as
                // passed.
                Assert.True(world.Get<bool>("own[#own] == nil or own[#own]:GetNode().Active"));
            }

            // The strikes of one frame may just have ended.
            Assert.InRange(world.Effects.CountActive, most - 6, most + 6);
        }
        finally
        {
            GraphicsQuality.Current.CurrentProfile().maxEffectCount = usual;
        }
    }

    /// <summary>
    /// Two decimals hide the small errors of float arithmetic, so positions and angles can be
    /// compared for equality.
    /// </summary>
    static float Round(float value) => MathF.Round(value, 2);
}
