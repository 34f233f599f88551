/*
 * Plays the rules of the sample's server through: pauses between blows, hunting, gates, tasks,
 * shared finds, potions and what is kept of a player. Each test has its own small world, whose
 * clock stands still until the test winds it. Calls on a player only send a message, so Settle or
 * Wind has to come before a look at the outcome: Settle waits for the answers, Wind also lets time
 * pass in steps of at most half a second.
 */
namespace Kelmo.Tests.Server;

/// <summary>What players of the sample game rely on.</summary>
public sealed class WorldRuleTests : IDisposable
{
    readonly SmallWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_blow_needs_a_breath_and_a_skill_a_rest()
    {
        var ana = world.Enter("Ana");
        ana.Strike("Giant", withSkill: true);
        ana.Strike("Giant");
        world.Wind(2);
        // Two seconds are enough for a blow but not for the skill: this one is refused, and the
        // plain one after it still counts, so a refusal costs no breath.
        ana.Strike("Giant", withSkill: true);
        ana.Strike("Giant");
        world.Wind(10);
        // Twelve seconds after the first blow with skill the next one is granted.
        ana.Strike("Giant", withSkill: true);
        world.Settle();
        Assert.Equal(
            ["Ana strikes Giant with skill", "Ana strikes Giant", "Ana strikes Giant with skill"],
            ana.Heard.Where(static line => line.StartsWith("Ana strikes")));
    }

    [Fact]
    public void The_beaten_lie_for_a_while_before_they_rise()
    {
        var ana = world.Enter("Ana");
        ana.Heard.Clear();
        ana.Strike("Dwarf");
        world.Wind(3);
        // Three seconds are more than a blow needs, so silence here means that the dwarf, who has
        // a health of 1, still lies there.
        ana.Strike("Dwarf");
        world.Settle();
        Assert.Equal(["Ana strikes Dwarf"], ana.Heard);
        world.Wind(30);
        Assert.Equal(["Ana strikes Dwarf", "Dwarf appears"], ana.Heard);
    }

    /// <summary>The giant has just begun a stroll of four seconds or more. It can be struck from further away than it strikes.</summary>
    [Fact]
    public void Who_is_struck_follows_at_once()
    {
        var ana = world.Enter("Ana");
        ana.Walk(1, 2.55f);
        world.Wind(2);
        // Ana stands 2.55 from the giant's place in the file. The blow falls after two seconds and
        // the check comes after four, so a giant that finished its stroll first would be too late.
        ana.Strike("Giant");
        world.Wind(2);
        Assert.Contains("Giant strikes Ana", ana.Heard);
    }

    [Fact]
    public void Nobody_hunts_who_has_left()
    {
        var (ana, ben) = (world.Enter("Ana"), world.Enter("Ben"));
        ana.Strike("Giant");
        world.Wind(5);
        // Shows that the hunt was on; without it the silence at the end would prove nothing. Ben
        // is also the one who hears Ana vanish, which Leave waits for.
        Assert.Contains("Giant strikes Ana", ben.Heard);
        world.Leave(ana);
        ben.Heard.Clear();
        world.Wind(5);
        Assert.Empty(ben.Heard);
    }

    [Fact]
    public void Nobody_hunts_through_a_gate()
    {
        var ana = world.Enter("Ana");
        ana.Strike("Giant");
        ana.Walk(4, 0);
        world.Wind(1);
        Assert.Equal("barn", ana.Scene);
        // Drops what she heard in the yard and on arrival, so that any line from now on fails the
        // test.
        ana.Heard.Clear();
        world.Wind(5);
        Assert.Empty(ana.Heard);
    }

    /// <summary>In the barn players arrive, rise and come back in the gate to the yard.</summary>
    [Fact]
    public void A_gate_where_one_arrives_waits_until_one_comes_from_outside_or_is_sent_there()
    {
        var ana = world.Enter("Ana");
        WalkTo(4, 0);
        WalkTo(1, 4);
        ana.Strike("Ogre");
        // The order matters: health is above zero before the fight too, so the fall has to be seen
        // before the rise.
        Assert.True(WindUntil(() => ana.Health == 0) && WindUntil(() => ana.Health > 0));
        world.Wind(2);
        Assert.Equal("barn", ana.Scene);

        world.Restart();
        ana = world.Enter("Ana");
        // This point is still within reach of the gate at (1, 0), as the walk to it from (1, 4)
        // further down shows. So she has not left the gate, and only being sent to its very place
        // takes her through.
        WalkTo(1, 1.5f);
        Assert.Equal("barn", ana.Scene);
        WalkTo(1, 0);
        Assert.Equal("yard", ana.Scene);

        WalkTo(4, 0);
        WalkTo(1, 4);
        Assert.Equal("barn", ana.Scene);
        WalkTo(1, 1.5f);
        Assert.Equal("yard", ana.Scene);

        // From one gate into the next.
        WalkTo(4, 0);
        WalkTo(1, -3);
        Assert.Equal("loft", ana.Scene);

        void WalkTo(float x, float z)
        {
            ana.Walk(x, z);
            world.Wind(2);
        }

        bool WindUntil(Func<bool> isSo)
        {
            // At most 200 steps of half a second, 100 seconds on the world's clock; then the
            // answer is false instead of an endless wait.
            for (var i = 0; i < 200 && !isSo(); i++)
                world.Wind(0.5);
            return isSo();
        }
    }

    [Fact]
    public void The_way_to_a_task_leads_through_the_scenes_between()
    {
        var ana = world.Enter("Ana");
        foreach (var (x, z, scene) in new[] { (4, 0, "barn"), (1, -3, "loft") })
        {
            ana.Walk(x, z);
            world.Wind(2);
            Assert.Equal(scene, ana.Scene);
        }

        // Smith and dwarf are both in the yard, two gates away. The goal is the loft's gate to the
        // barn, the first step of the way back.
        Assert.Equal(new(5, 0), ana.Goal);
    }

    [Fact]
    public void A_reward_of_nothing_does_not_come_into_the_bag()
    {
        var ana = world.Enter("Ana");
        ana.Talk("Smith");
        for (var i = 0; i < 2; i++)
        {
            ana.Strike("Dwarf");
            // Gives the dwarf time to rise, as the task wants two beaten.
            world.Wind(30);
        }

        ana.Talk("Smith");
        world.Settle();
        Assert.Equal(" 0/0", ana.Task);
        Assert.DoesNotContain("bread", ana.Bag);
    }

    /// <summary>The troll falls at the second blow.</summary>
    [Fact]
    public void Who_fights_along_shares_what_it_brings()
    {
        var (ana, ben, eve) = (world.Enter("Ana"), world.Enter("Ben"), world.Enter("Eve"));
        ana.Strike("Troll");
        world.Settle();
        // The troll has 14 health and falls to Ben, so Ana gets her gem for a blow that did not
        // finish it, while Eve, who only stands by, gets none.
        ben.Strike("Troll");
        world.Settle();
        Assert.Equal([true, true, false], new[] { ana, ben, eve }.Select(static player => player.Bag.Contains("gem_")));
    }

    [Fact]
    public void Finds_are_new_until_the_collection_is_whole()
    {
        var ana = world.Enter("Ana");
        // One thing in two colours makes a collection of two. The third dwarf falls when it is
        // whole, and the counts must still be one each.
        for (var i = 0; i < 3; i++)
        {
            ana.Strike("Dwarf");
            world.Wind(30);
        }

        Assert.Contains("gem_blue 1, gem_red 1", ana.Bag);
    }

    [Fact]
    public void Nobody_drinks_who_is_not_hurt()
    {
        var ana = world.Enter("Ana");
        ana.Use("potion");
        world.Settle();
        // Three is what a new player has, so the refused potion was not used up.
        Assert.Contains("potion 3", ana.Bag);
    }

    [Fact]
    public void Potions_run_out()
    {
        var ana = world.Enter("Ana");
        // With 60000 health the giant outlasts the test and goes on hurting Ana, which she needs
        // to be allowed to drink.
        ana.Strike("Giant");
        for (var i = 0; i < 5; i++)
        {
            world.Wind(5);
            ana.Use("potion");
            world.Settle();
        }

        // Five tries, three potions. The last one takes the entry out of the bag instead of
        // leaving a zero.
        Assert.Equal(3, ana.Heard.Count(static line => line == "Ana drinks"));
        Assert.DoesNotContain("potion", ana.Bag);
    }

    [Fact]
    public void Players_go_on_where_they_left()
    {
        // Has to be there because Leave waits until somebody else has heard Ana vanish.
        world.Enter("Ben");
        var ana = world.Enter("Ana");
        ana.Walk(0, 2);
        world.Wind(3);

        // Without any time in which the server saves by itself.
        ana.Talk("Smith");
        ana.Strike("Dwarf");
        world.Settle();
        Assert.Equal("Beat dwarfs 1/2", ana.Task);
        world.Leave(ana);
        ana = Return(ana);

        world.Wind(30);
        ana.Strike("Dwarf");
        world.Settle();
        Assert.Equal("Talk to Smith 0/0", ana.Task);
        world.Restart();
        Return(ana);

        SmallWorldPlayer Return(SmallWorldPlayer left)
        {
            var back = world.Enter("Ana");
            world.Settle();
            // The old player object hears nothing more, so it holds the state at the time of
            // leaving. Enter waits only for the appearance; the Settle before this lets bag and
            // task arrive.
            Assert.Equal((left.Bag, left.Task, new(0, 2)), (back.Bag, back.Task, back.Place));
            return back;
        }
    }
}
