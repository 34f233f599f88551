/*
 * Checks how Lua scripts look into .NET objects through ObjectInspector. A Bag with a private
 * field, a failing getter, an indexer and nested collections is handed to a script, which lists
 * its rows and follows members by name down to single values. Further tests make sure that changes
 * made by a script do not reach the object, and that a destroyed scene object can still be listed.
 */
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class ObjectInspectorTests
{
    sealed class Bag
    {
        /// <summary>
        /// Private fields get a row too; the script looks for 'hidden=5'.
        /// </summary>
        readonly int hidden = 5;

        public string Title => "bag";

        /// <summary>
        /// A getter that throws must not end the listing: its row reads 'Broken=none', the same
        /// text as for null.
        /// </summary>
        public string Broken => throw new InvalidOperationException(hidden.ToString());

        public Dictionary<string, object?> Things { get; } = new()
        {
            ["coins"] = new List<object?> { 3, "four", null, DayOfWeek.Friday },
            ["nothing"] = null,
        };

        /// <summary>
        /// Nested on purpose: a copy of the outer array alone would still share the inner ones, and
        /// a script could change those.
        /// </summary>
        public int[][] Shelf { get; } = [[1], [2]];

        /// <summary>
        /// An indexer needs an argument, so it has no single value to show and must give no 'Item'
        /// row.
        /// </summary>
        public int this[int place] => place;
    }

    [Fact]
    public void Scripts_browse_an_object_level_by_level()
    {
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        state.SetGlobal("bag", new Bag());
        // The script's show function joins the rows into one line, with '+' behind those that can
        // be opened; coins become '[0]=3 [1]=four [2]=none [3]=Friday'. The names in brackets are
        // also the keys for GetMemberValue, which gives nil both for a null element and for an
        // unknown name. The last two calls only check that plain values can be listed without an
        // error.
        state.DoString("""
            local function show(object)
                local rows, lines = ObjectInspector.InspectToRows(object), {}
                for i = 0, rows.Count - 1 do
                    local row = rows:Get(i)
                    lines[#lines + 1] = row.name .. '=' .. row.valueText .. (row.expandable and '+' or '')
                end
                return table.concat(lines, ' ')
            end

            assert(show(bag):find('Title=bag Broken=none Things=') == 1, show(bag))
            assert(show(bag):find('hidden=5', 1, true) and not show(bag):find('Item'))
            local things = ObjectInspector.GetMemberValue(bag, 'Things')
            assert(show(things):match('^%[coins%]=.*%+ %[nothing%]=none$'), show(things))
            local coins = ObjectInspector.GetMemberValue(things, '[coins]')
            assert(show(coins) == '[0]=3 [1]=four [2]=none [3]=Friday', show(coins))
            assert(ObjectInspector.GetMemberValue(coins, '[1]') == 'four')
            assert(ObjectInspector.GetMemberValue(coins, '[2]') == nil and ObjectInspector.GetMemberValue(coins, 'x') == nil)
            assert(ObjectInspector.ToRows(ObjectInspector.Inspect(coins)).Count == 4)
            assert(ObjectInspector.GetNodeKind(SceneEntity.BoundType()) == 2)
            assert(not pcall(ObjectInspector.Inspect, nil) and not pcall(ObjectInspector.ToRows, bag))
            show('text')
            show(5)
            """);
    }

    [Fact]
    public void What_scripts_do_to_the_collections_of_an_object_leaves_it_whole()
    {
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        var bag = new Bag();
        state.SetGlobal("bag", bag);
        // The script empties the list, overwrites an element and changes both levels of the array.
        // It works on copies: fetching Shelf again still gives 2 at [1][0], and the asserts below
        // find the bag itself unchanged.
        state.DoString("""
            local things = ObjectInspector.GetMemberValue(bag, 'Things')
            things:Get('coins'):Clear()
            ObjectInspector.GetMemberValue(ObjectInspector.GetMemberValue(bag, 'Things'), '[coins]'):Set(0, nil)
            local shelf = ObjectInspector.GetMemberValue(bag, 'Shelf')
            shelf:Get(1):Set(0, 9)
            shelf:Set(0, nil)
            assert(ObjectInspector.GetMemberValue(bag, 'Shelf'):Get(1):Get(0) == 2)
            """);
        Assert.Equal([3, "four", null, DayOfWeek.Friday], (List<object?>)bag.Things["coins"]!);
        Assert.Equal([[1], [2]], bag.Shelf);
    }

    [Fact]
    public void Objects_of_the_engine_can_be_browsed_when_they_are_destroyed()
    {
        var lamp = new Engine.SceneObject("lamp");
        Assert.Contains(ObjectInspector.InspectToRows(lamp), static row => row is { name: "Transform", expandable: true });
        Engine.EngineObject.DestroyNow(lamp);
        // DestroyNow ends the engine object, but the .NET object remains and must still give rows.
        Assert.NotEmpty(ObjectInspector.InspectToRows(lamp));
    }
}
