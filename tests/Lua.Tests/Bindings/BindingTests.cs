/*
 * Runs Lua scripts against bound C# classes and checks how values, overloads, errors, delegates
 * and structures cross between the two sides. Each test gets a new instance with its own Lua
 * state, into which the constructor loads the helpers equal, near and fails. A wrong result raises
 * a Lua error, which leaves DoString as an exception and fails the test. Where C# has to supply or
 * read back a value, the test uses SetGlobal and the typed DoString.
 */
using Kelmo.Engine;

namespace Kelmo.Lua.Tests;

/// <summary>Scripts that return true when a bound class behaves; a failing one names its line.</summary>
public sealed class BindingTests : IDisposable
{
    readonly LuaVmState state = BoundState.Create();

    /// <summary>
    /// Level 2 in error blames the line that called the helper, not the helper itself. fails
    /// searches for plain text, so dots and brackets in an expected message are no patterns. equal
    /// relies on Lua's own comparison, so bound types take part through their equality.
    /// </summary>
    public BindingTests() => state.DoString("""
        function equal(expected, actual)
          if expected ~= actual then error(('expected %s, got %s'):format(tostring(expected), tostring(actual)), 2) end
        end
        function near(expected, actual)
          if math.abs(expected - actual) > 1e-4 then error(('expected %s, got %s'):format(expected, actual), 2) end
        end
        function fails(text, run, ...)
          local ok, message = pcall(run, ...)
          if ok then error('no error, but expected: ' .. text, 2) end
          if not tostring(message):find(text, 1, true) then error('expected: ' .. text .. ', got: ' .. tostring(message), 2) end
        end
        """);

    public void Dispose() => state.Dispose();

    /// <summary>
    /// Whole numbers drop their fraction towards zero and stop at the limits of 32 bits; both
    /// infinities give the lowest value, and what is no number gives 0. A byte wraps instead: 300 -
    /// 256 = 44, and -1 becomes 255. The 64-bit value keeps every digit, which a Lua number could
    /// not: it would round both ...807 and ...800 to the same value.
    /// </summary>
    [Fact]
    public void Numbers_are_converted_as_scripts_expect() => state.DoString("""
        local s = Sample.New()
        for given, taken in pairs { [2.9] = 2, [-2.9] = -2, [1e10] = 2147483647, [-1e10] = -2147483648,
                                    [1/0] = -2147483648, [-1/0] = -2147483648, ['12'] = 12 } do
          Sample.Total = given
          equal(taken, Sample.Total)
        end
        Sample.Total = 0/0
        equal(0, Sample.Total)
        s.Size = 0.1
        equal(0.10000000149011612, s.Size)
        s.Small = 300
        equal(44, s.Small)
        s.Small = -1
        equal(255, s.Small)
        s.Mood = 99
        equal(99, s.Mood)
        equal('9223372036854775807', tostring(s.Big))
        s.Big = s.Big - 7
        equal('9223372036854775800', tostring(s.Big))
        s.Big = 5
        assert(s.Big == Host.Int64.New(5) and s.Big < Host.Int64.New(6))
        """);

    /// <summary>
    /// The long loop gives compiled code its turn. On odd rounds z is no number, so it does not
    /// equal 0, yet x and y must come through unharmed. The sum of 1 to 1000 is 500500; only its x
    /// is checked, because z is spoilt by the first round.
    /// </summary>
    [Fact]
    public void Compiled_code_reads_vectors_whole() => state.DoString("""
        local s, sum = Sample.New(), Vector3.New()
        s.Tint = Colour.New(0.25, 0.5, 0.75, 1)
        for i = 1, 1000 do
          s.Place = Vector3.New(i, -i, i % 2 == 0 and 0 or 0/0)
          local place = s.Place
          assert(place.x == i and place.y == -i and (place.z == 0) == (i % 2 == 0))
          sum = sum + s.Place
          equal(Colour.New(0.25, 0.5, 0.75, 1), s.Tint)
          s.Place = Vector3.New(0/0, i, 0)
          equal(i, s.Place.y)
        end
        equal(500500, sum.x)
        """);

    /// <summary>
    /// Text may hold a zero byte, so 'a\0b' keeps its length of 3, and nil stays nil instead of
    /// becoming empty text. A Lua table turns into an array that counts from 0, so Get(1) gives the
    /// second number, 5. A function comes back as the very same one.
    /// </summary>
    [Fact]
    public void Variables_keep_what_they_are_given() => state.DoString("""
        local s = Sample.New('first', 3)
        equal('first', s.Name)
        equal(3, s.Size)
        s.Name = 12
        equal('12', s.Name)
        s.Name = 'a\0b'
        equal(3, #s.Name)
        s.Name = nil
        equal(nil, s.Name)
        equal(nil, s.Target)
        s.Target = Vector3.New(1, 2, 3)
        equal(Vector3.New(1, 2, 3), s.Target)
        s.Numbers = { 4, 5 }
        equal(2, s.Numbers.Length)
        equal(5, s.Numbers:Get(1))
        local run = function() end
        s.Function = run
        equal(run, s.Function)
        equal('Sample x', tostring(Sample.New('x')))
        equal(nil, Sample.ToString(5))
        equal(Sample.BoundType(), Sample.BoundType('anything'))
        """);

    /// <summary>
    /// Each read of Answer calls the script function once, so the read in round i must give i; a
    /// cached value would fail. Size is 2 and Mood 0, which makes 500 * 2 = 1000. Errors raised
    /// inside the getter must reach the script on all 500 reads.
    /// </summary>
    [Fact]
    public void Compiled_loops_read_the_same_numbers() => state.DoString("""
        local s, calls, sum = Sample.New('s', 2), 0, 0
        s.Function = function() calls = calls + 1 return calls end
        for i = 1, 500 do
          sum = sum + s.Size + s.Mood
          equal(i, s.Answer)
        end
        equal(1000, sum)
        s.Size = 0/0
        assert(s.Size ~= s.Size)
        s.Function = function() error('no answer') end
        for i = 1, 500 do fails('no answer', function() return s.Answer end) end
        """);

    [Fact]
    public void Value_tables_carry_their_fields_both_ways()
    {
        state.SetGlobal("touch", new Touch { TapCount = 2, Position = new(1, 2) });
        // The ray makes its direction one unit long, so (0, 0, 2) arrives in Lua as (0, 0, 1) and
        // is expected back in that form.
        state.SetGlobal("ray", new Ray(new(1, 2, 3), new(0, 0, 2)));
        state.SetGlobal("bounds", new Bounds(new(1, 1, 1), new(4, 4, 4)));
        state.DoString("""
            equal(2, touch.taps) equal(2, touch.position.y)
            equal(Vector3.New(0, 0, 1), ray.direction)
            equal(4, bounds.size.x)
            equal('(2, 4, 6)', tostring(Vector3.New(1, 2, 3) * 2))
            """);
        Assert.Equal(new Ray(new(1, 2, 3), new(0, 0, 1)), state.DoString<Ray>("return ray"));
        Assert.Equal(new Colour(1, 0.5f, 0, 1), state.DoString<Colour>("return Colour.New(1, 0.5, 0, 1)"));
        // Lua builds this ray from plain numbers without complaint; only the way back to C# fails,
        // and the message has to name the field.
        Assert.Contains("Ray.origin: ", Assert.Throws<LuaScriptError>(() => state.DoString<Ray>("return Ray.New(1, 2)")).Text);
    }

    /// <summary>
    /// The type of the Lua value decides before any conversion: '12' picks the text form although
    /// it could be a number, and nil picks text as well. Counts in messages include the object
    /// before the colon, so s.Choose with s and true has 2 arguments. Factor is set back to 1 at
    /// the end, since it belongs to the library and not to this Lua state.
    /// </summary>
    [Fact]
    public void Functions_choose_their_form_by_count_and_type() => state.DoString("""
        local s = Sample.New('s')
        equal('text 12', s:Choose('12'))
        equal('number 12', s:Choose(12))
        equal('text ', s:Choose(nil))
        equal('sample s', s:Choose(s))
        equal('vector 4', s:Choose(Vector3.New(4)))
        fails('Sample.Choose: no form takes these 2 arguments', s.Choose, s, true)
        fails('Sample.Choose: takes 2 arguments, the object in front of the colon included', s.Choose, s, 1, 2)
        equal('mood 7', s:Pick('x', 7))
        equal('x1', s:Reorder(1, 'x'))
        s:AddChild('a'):AddChild('b')
        equal(1, s:Count())
        equal(0, s:Count(0))
        equal(1, s:Amount())
        equal('', s:Join(', '))
        equal('1, True, x', s:Join(', ', 1, true, 'x'))
        equal('Hello, s', s:Greet())
        equal('Bye, nobody', Sample.Greet(nil, 'Bye'))
        equal(9, s:Resize(8):Resize(9).Size)
        equal(6, SampleLibrary.Add(2, 4))
        equal(7, SampleLibrary.Limit)
        SampleLibrary.Factor = 2
        equal(12, SampleLibrary.Add(2, 4))
        SampleLibrary.Factor = 1
        """);

    /// <summary>
    /// A method's own result comes first and its out and ref values follow. The nil given to Find
    /// fills the place of such an argument, and the position comes back as nil when nothing is
    /// found. Arrays and lists count from 0: Get(2) of the doubled 1, 2, 3 is 6, and RemoveAt(0)
    /// takes away 'one'.
    /// </summary>
    [Fact]
    public void Results_come_back_in_order() => state.DoString("""
        local s = Sample.New('four')
        local found, position = s:Find('four', nil)
        equal(true, found) equal(4, position)
        found, position = s:Find('fourteen', nil)
        equal(false, found) equal(nil, position)
        equal(6, s:Grow(2, 3))
        local array, count = s:Double({ 1, 2, 3 })
        equal(3, count) equal(6, array:Get(2))
        equal(0, select(2, s:Double({})))
        s:AddChild('one') s:AddChild('two')
        local names, children = '', s:Children()
        while children:Next() do names = names .. children.Current.Name end
        equal('onetwo', names)
        local list = s:ChildList()
        equal(2, list.Count)
        list:RemoveAt(0)
        equal('two', list:Get(0).Name)
        """);

    /// <summary>
    /// The numbers in 'chunk:7' and 'chunk:8' are lines of this script, counted from its first. A
    /// line added or removed above those two checks changes them. A nil object, an object of
    /// another class and a wrong element within a table each have a message of their own.
    /// </summary>
    [Fact]
    public void Errors_name_slot_and_type() => state.DoString("""
        local s = Sample.New('s')
        fails('Sample.Fail: takes 2 arguments, the object in front of the colon included', s.Fail, s, 1, 2)
        fails('argument 1: Sample expected, got number', s.Fail, 5, 'x')
        fails('argument 1: Sample expected, got AnimationCurve', s.Fail, Engine.AnimationCurve.New(), 'x')
        fails('the Sample is missing', s.Fail, nil, 'x')
        fails('boom', s.Fail, s, 'boom')
        fails('chunk:7: argument 2: number expected, got table', function() s.Size = {} end)
        fails('chunk:8: argument 2: number expected, got table', function() Sample.Total = {} end)
        fails('element 2 of argument 2: number expected', s.Double, s, { 1, 'x' })
        fails('Parent can only be read', function() s.Parent = s end)
        fails('Sample.Other is no variable', function() s.Other = 1 end)
        fails('Changed is an event', function() s.Changed = function() end end)
        fails('Sample.New: takes 0, 1 or 2 arguments\n', Sample.New, 1, 2, 3)
        fails('boolean expected, got number', s.RaiseChanged, s, 1)
        fails('Sample.Find: argument 2 is missing', s.Find, s, nil, nil)
        fails('Sample.Double: argument 2 is missing', s.Double, s, nil)
        s:RaiseChanged(nil)
        equal(nil, s.Hidden)
        """);

    /// <summary>
    /// Subtracting has to find the handler by the Lua function itself, even after two collections
    /// and through another table. After that, assigning the event to itself and subtracting a
    /// handler that is no longer there must both pass quietly.
    /// </summary>
    [Fact]
    public void A_handler_is_gone_when_the_same_function_is_subtracted() => state.DoString("""
        local s, calls = Sample.New(), {}
        local function handler(value) calls[#calls + 1] = value end
        s.Changed = s.Changed + handler
        s:RaiseChanged(true)
        collectgarbage() collectgarbage()
        local again = { handler }
        s.Changed = s.Changed - again[1]
        s:RaiseChanged(false)
        equal(1, #calls) equal(true, calls[1])
        s.Changed = s.Changed
        s.Changed = s.Changed - handler
        """);

    /// <summary>
    /// The same function gives an equal delegate each time, but one made with an owner is
    /// different, as the owner is passed to the function as its first argument. A nil function
    /// makes no delegate, so the call returns nil. An error that is a table passes through C#
    /// unchanged, and its code can still be read.
    /// </summary>
    [Fact]
    public void Delegates_call_scripts_and_keep_their_identity() => state.DoString("""
        local s, owner = Sample.New(), { word = 'mine' }
        local function answer(number, mood) return number .. ' ' .. mood.Value end
        s.Handler = answer
        equal('3 2', s:CallHandler(3))
        equal(Sample.SampleHandler(answer), s.Handler)
        s.Handler = Sample.SampleHandler(function(self, number) return self.word .. number end, owner)
        equal('mine4', s:CallHandler(4))
        assert(s.Handler ~= Sample.SampleHandler(answer, owner))
        s.Handler = Sample.SampleHandler(nil)
        equal(nil, s:CallHandler(5))
        s.Handler = function() error({ code = 5 }) end
        local ok, problem = pcall(s.CallHandler, s, 1)
        equal(5, problem.code)
        fails('argument 1: function expected, got number', Sample.SampleHandler, 5)
        fails('argument 2: table expected, got number', Sample.SampleHandler, answer, 5)
        """);

    [Fact]
    public void Delegates_that_nobody_holds_leave_nothing_behind()
    {
        // Each round makes 40 * 50 = 2000 delegates with short-lived owners, 120,000 in all, and
        // keeps two more in the growing chain held, 120 in the end. The limit of 8000 therefore
        // fails if dropped ones pile up, but leaves room for some that are not yet cleared.
        for (var i = 0; i < 60; i++)
        {
            state.DoString("""
                local functions = {}
                for i = 1, 50 do functions[i] = function() return i end end
                for _ = 1, 40 do
                  local owner = {}
                  for i = 1, 50 do Sample.SampleHandler(functions[i], owner) end
                end
                held = { held, Sample.SampleHandler(functions[1]), Sample.SampleHandler(functions[2]) }
                """);
            // Lua lets go first, then .NET collects, and the wait lets finalizers finish before
            // the next round adds more.
            state.CollectGarbage();
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }

        Assert.InRange(state.Adapters.Count, 0, 8000);
    }

    /// <summary>
    /// Two variables share one structure, so a change through rect shows in same. Matrix entries
    /// count down the columns: 14 = 2 + 3 * 4 is row 2, column 3, the z of the move. With that set
    /// to 7, the point (1, 1, 1) doubles to (2, 2, 2) and moves by (1, 2, 7) to (3, 4, 9). Index 15
    /// is the last, so 16 fails.
    /// </summary>
    [Fact]
    public void Structures_change_behind_their_variable() => state.DoString("""
        local rect = Engine.Rect.New(1, 2, 3, 4)
        local same = rect
        rect.Width = 10
        equal(10, same.Width)
        rect:Set(0, 0, 5, 5)
        equal(5, same.Height)
        equal(rect, Engine.Rect.New(0, 0, 5, 5))
        equal(true, rect:Contains(Vector2.New(1, 1)))
        equal(false, rect:Contains(Vector3.New(9, 1, 0)))
        equal(0, Engine.Rect.New().X)
        equal('(0.00, 0.00, 5.00, 5.00)', rect:ToText())

        local matrix = Engine.Matrix4x4.Trs(Vector3.New(1, 2, 3), Quaternion.Identity(), Vector3.New(2, 2, 2))
        equal(3, matrix.M23)
        equal(3, matrix.Item[14])
        equal(3, matrix.Item(2, 3))
        matrix.Item[14] = 7
        equal(7, matrix.M23)
        equal(Vector3.New(3, 4, 9), matrix:PointAffine(Vector3.New(1, 1, 1)))
        assert(matrix * matrix.Inverse == Engine.Matrix4x4.Identity)
        fails('Invalid matrix index!', function() return matrix.Item[16] end)
        fails('argument 1: Matrix4x4 expected, got nil', matrix.GetItem, nil, 1)
        """);

    /// <summary>
    /// Keys are sorted by time, so index 1 is the key at time 1 with value 10 although it was given
    /// first. KeyAt returns a copy: setting its value to 20 leaves the curve at 10 until MoveKey
    /// writes it back. Halfway between 0 and 10 the curve gives 5, compared with near because it is
    /// calculated.
    /// </summary>
    [Fact]
    public void Curves_take_any_number_of_keys() => state.DoString("""
        local Curve, Key = Engine.AnimationCurve, Engine.Keyframe
        equal(0, Curve.New().Length)
        local curve = Curve.New(Key.New(1, 10), Key.New(0, 0))
        equal(2, curve.Length)
        near(5, curve:Evaluate(0.5))
        local key = curve:KeyAt(1)
        key.Value = 20
        equal(10, curve.Item[1].Value)
        equal(1, curve:MoveKey(1, key))
        equal(20, curve:GetItem(1).Value)
        curve.Keys = { Key.New(0, 1) }
        equal(1, curve.Keys.Length)
        equal(1, Curve.Constant(0, 1, 1):Evaluate(0.3))
        equal(false, curve:Equals(nil))
        equal(true, Curve.Equals(nil, nil))
        fails('Keyframe expected, got number', Curve.New, Key.New(), 5)
        """);

    [Fact]
    public void Scene_objects_have_one_value_and_end_as_nil()
    {
        state.SetGlobal("parent", new SceneObject("parent").Transform);
        state.SetGlobal("child", new SceneObject("child").Transform);
        // The child sits at its parent's origin, so moving the parent to (1, 2, 3) and the child
        // by 1 along x gives (2, 2, 3). An unknown member reads as nil; only then does the error
        // carry the expected text.
        state.DoString("""
            child:SetParent(parent, false)
            equal(parent, child.Parent)
            equal(1, parent.ChildCount)
            parent.Position = Vector3.New(1, 2, 3)
            child:Translate(1, 0, 0)
            equal(Vector3.New(2, 2, 3), child.Position)
            child:Translate(Vector3.New(0, 1, 0), parent)
            equal(3, child.Position.y)
            equal('child', child.Name)
            equal(parent, parent:Find('child').Parent)
            fails('Engine.EngineObject', function() error(child.Missing == nil and 'Engine.EngineObject') end)
            """);
        // Despite its name this holds the translator between Lua and C#, not the scene object; it
        // is needed for the count at the end.
        var child = state.Translator;
        // Destroys the object while Lua still holds its variable. The script then has to find it
        // equal to nil through Equal, and any use of it must name what is missing instead of
        // reaching a dead object.
        EngineObject.DestroyNow(state.DoString<Transform>("return child")!.SceneObject);
        state.DoString("""
            equal(true, Engine.Transform.Equal(child, nil))
            equal(false, Engine.Transform.Equal(parent, nil))
            equal(true, Engine.Transform.Equal(parent, parent))
            equal(nil, parent:Find('child'))
            fails('Position: the object is missing', function() return child.Position end)
            fails('the Transform is missing', child.DetachChildren, child)
            fails('Position: the object is missing', function() return Engine.Transform.Position end)
            """);
        // The parent is still alive, so the destroyed child is the one stale entry.
        Assert.Equal(1, child.CountStaleObjects());
    }
}
