/*
 * Tests walking and path finding as scripts see them. The constructor loads a few script helpers
 * into a new world and enters a scene, and Check compares the answer to a script expression as
 * text. The scripts share the one navigator instance, so obstacles, links and the size set by Init
 * last from one call to the next within a test.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>
/// Asked by scripts, in scenes with a floor of ten metres whose edges and blocked cells nobody enters.
/// </summary>
public sealed class NavMeshNavigatorTests : IDisposable
{
    /// <summary>
    /// Note that at takes the height last, with 0.5 as default. The text of way is whether a path
    /// was found, its status and then x and z of each corner. It is returned straight after the
    /// call, so the callback must have run by then. The corner array stays in the global last for
    /// the test that looks at it again.
    /// </summary>
    const string Support = """
        mesh = NavMeshNavigator.Instance()
        mesh:Init()
        function at(x, z, y) return Vector3.New(x, y or 0.5, z) end
        function ends(...)
            local point = mesh:GetMoveEnd(...)
            return string.format('%g %g', point.x, point.z)
        end
        function way(from, to)
            local answer
            mesh:CalculatePath(from, to, function(found, status, corners, count)
                answer = tostring(found) .. ' ' .. status
                for i = 0, count - 1 do
                    answer = answer .. string.format(', %g %g', corners:Get(i).x, corners:Get(i).z)
                end
                last = corners
            end)
            return answer
        end
        """;

    readonly SceneWorld world = new();

    /// <summary>
    /// The test framework makes a new instance for each test, so each begins in a fresh hall. The
    /// helpers are loaded first, since they also initialise the navigator.
    /// </summary>
    public NavMeshNavigatorTests()
    {
        world.Run(Support);
        world.Enter("'hall'");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void Ways_lead_around_blocked_cells_and_boxes()
    {
        Check("true 0, 2 -1.5, 4 -1, 5 -1, 7 -1.5", "way(at(2, -1.5), at(7, -1.5))");
        Check("true 0, 2 -6, 8 -6", "way(at(2, -6), at(8, -6))");
        // The same box twice, once with its centre at height 99.
        world.Run("mesh:SetObstacle(at(5, -6, 99), at(1, 1, 1), true) mesh:SetObstacle(at(5, -6), at(1, 1, 1), true)");
        // The corners lie 0.8 from the centre of the box on both axes: 5 - 0.8 = 4.2, 5 + 0.8 =
        // 5.8 and -6 + 0.8 = -5.2.
        Check("true 0, 2 -5.8, 4.2 -5.2, 5.8 -5.2, 8 -5.8", "way(at(2, -5.8), at(8, -5.8))");
        Check("false", "mesh:CanWalkStraight(at(2, -6), at(8, -6))");

        // Whoever wants to go into a box goes to its corner; whoever wants to go behind it gets there.
        Check("true 0, 2 -7, 4.5 -6.8", "way(at(2, -7), at(5.4, -5.6))");
        Check("true 0, 2 -7, 4.2 -5.2, 5.9 -5.1", "way(at(2, -7), at(5.9, -5.1))");
        world.Run("mesh:SetObstacle(at(5, -6), at(1, 1, 1), false) mesh:SetObstacle(at(5, -6), at(1, 1, 1), false)");
        Check("true 0, 2 -6, 8 -6", "way(at(2, -6), at(8, -6))");
        Check("true", "mesh:CanWalkStraight(at(2, -6), at(8, -6))");
    }

    [Fact]
    public void All_boxes_can_go_at_once()
    {
        // Nine boxes a metre apart form a wall across the floor. The way then ends before it, at
        // -6 - 0.8 = -6.8, still found but with status 1.
        world.Run("for x = 1, 9 do mesh:SetObstacle(at(x, -6), at(1, 1, 1), true) end");
        Check("true 1, 2 -8, 2 -6.8", "way(at(2, -8), at(2, -4))");
        world.Run("mesh:RemoveAllObstacles()");
        Check("true 0, 2 -8, 2 -4", "way(at(2, -8), at(2, -4))");
    }

    /// <summary>
    /// A free move ends half a metre short of the distance asked: from 3 a distance of 3 leads to
    /// 5.5 and one of 0.5 stays at 3. The length of the direction does not count, and a direction
    /// that points almost straight up, or is not a number, moves nothing. An endless distance ends
    /// at 9.5, before the edge of the floor, and a blocked cell stops the move where it begins, at
    /// 4.
    /// </summary>
    [Theory]
    [InlineData("true", "mesh:IsPointBlocked(50, -5)")]
    [InlineData("true", "mesh:IsPointBlocked(0.1, -5)")]
    [InlineData("false", "mesh:IsPointBlocked(0.1, -5, 0.3)")]
    [InlineData("false", "mesh:IsPointBlocked(3, -5)")]
    [InlineData("true", "mesh:IsPointBlocked(4.5, -1.5)")]
    [InlineData("true", "mesh:IsPointBlocked(0/0, -5)")]
    [InlineData("false 2", "way(at(50, -5), at(3, -5))")]
    [InlineData("nil", "mesh:CalculatePath(at(3, -5), at(3, -4), nil)")]
    [InlineData("3 -5", "ends(at(3, -5), at(0, 0, 5), 4)")]
    [InlineData("3 -5", "ends(at(3, -5), at(1, 0, 0), 0.5)")]
    [InlineData("5.5 -5", "ends(at(3, -5), at(2, 0, 0), 3)")]
    [InlineData("9.5 -5", "ends(at(3, -5), at(1, 0, 0), 1/0)")]
    [InlineData("3 -5", "ends(at(3, -5), at(1e-12, 0, 1), 1/0)")]
    [InlineData("4 -1.5", "ends(at(2, -1.5), at(1, 0, 0), 9)")]
    [InlineData("3 -5", "ends(at(3, -5), at(0/0, 0, 0), 9)")]
    public void Scripts_ask_about_places(string expected, string question) => Check(expected, question);

    [Fact]
    public void Links_have_numbers_until_they_are_removed()
    {
        // A link with an end off the floor is refused with -1 and uses up no number, as the next
        // one gets 0.
        Check("-1", "mesh:AddLink(at(3, -5), at(50, -5), true, 0, -1)");
        Check("0", "mesh:AddLink(at(3, -1.5), at(6, -1.5), false, 0, -1)");
        Check("1", "mesh:AddLink(at(3, -8), at(6, -8), true, 1, 5)");
        Check("true 0, 3 -1.5, 6 -1.5", "way(at(3, -1.5), at(6, -1.5))");
        // The link was added with false as its third argument and serves one way only, so the way
        // back goes around the blocked cell.
        Check("true 0, 6 -1.5, 5 -1, 4 -1, 3 -1.5", "way(at(6, -1.5), at(3, -1.5))");
        Check("true", "mesh:RemoveLink(0)");
        Check("false", "mesh:RemoveLink(0)");
        world.Run("mesh:RemoveAllLinks()");
        // Numbers begin at 0 again once all links are removed.
        Check("0", "mesh:AddLink(at(3, -8), at(6, -8), true, 1, 5)");
    }

    [Fact]
    public void A_path_fills_the_array_of_the_one_before()
    {
        // Init with 3 limits a path to three corners. The same way has four in the hall otherwise,
        // and here it loses the last one while the status stays 0.
        world.Run("mesh:Init(3) way(at(2, -1.5), at(7, -1.5)) first = last");
        Check("true 0, 2 -1.5, 4 -1, 5 -1", "way(at(2, -1.5), at(7, -1.5))");
        world.Run("way(at(3, -5), at(3, -6))");
        // The array kept from the first path now shows the start of the latest one, so scripts
        // that want to keep corners must copy them.
        Check("3", "first:Get(0).x");
    }

    [Fact]
    public void A_scene_change_leaves_nothing_behind()
    {
        world.Run("mesh:SetObstacle(at(5, -6), at(1, 1, 1), true) mesh:AddLink(at(3, -1.5), at(6, -1.5), false, 0, -1)");
        world.Enter("'garden'");
        // The box and the link made in the hall are gone: the first way is straight and the second
        // goes around the blocked cell again.
        Check("true 0, 2 -6, 8 -6", "way(at(2, -6), at(8, -6))");
        Check("true 0, 3 -1.5, 6 -1.5", "way(at(3, -1.5), at(6, -1.5))");
        // The number handed out in the hall is no longer valid either.
        Check("false", "mesh:RemoveLink(0)");
        world.Run("mesh:SetObstacle(at(5, -6), at(1, 1, 1), true)");
        Check("true 0, 2 -5.8, 4.2 -5.2, 5.8 -5.2, 8 -5.8", "way(at(2, -5.8), at(8, -5.8))");

        world.Run("helper:LoadFixedScene()");
        world.RunUntil(static () => Scenes.ActiveName == "empty");
        // This scene has nothing to walk on, so paths fail with status 2 and links are refused,
        // without an error.
        Check("false 2", "way(at(2, -6), at(8, -6))");
        Check("-1", "mesh:AddLink(at(3, -1.5), at(6, -1.5), false, 0, -1)");
    }

    /// <summary>
    /// The inner brackets cut the answer down to one value and turn no value into nil, which
    /// tostring would otherwise reject.
    /// </summary>
    void Check(string expected, string question) => Assert.Equal(expected, world.Get<string>($"tostring(({question}))"));
}
