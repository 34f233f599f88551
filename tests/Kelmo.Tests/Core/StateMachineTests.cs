/*
 * Checks how a state machine enters, leaves, guards, limits and removes its states, with plain
 * listeners and with Lua callbacks. xUnit builds the class anew for each test, so each begins with
 * no current state, one layer and the five states a, b, c, c1 and c2, which hold the ids 0 to 4.
 * Their listeners write what they hear into one shared list, and Expect compares that list as one
 * line and then empties it. An expectation therefore covers what has happened since the last one
 * or the last Clear.
 */
using Kelmo.Lua;

namespace Kelmo.Tests;

public class StateMachineTests
{
    readonly List<string> calls = [];
    readonly StateMachine machine = new();

    sealed class Recorder(List<string> calls, Action<MachineState>? onEnter = null) : StateListener
    {
        public override void OnEnter(MachineState state)
        {
            // The note is written before the callback runs, so that "+start" stands ahead of
            // whatever a go-to inside the callback adds.
            calls.Add("+" + state.Name);
            onEnter?.Invoke(state);
        }

        public override void OnExit(MachineState state) => calls.Add("-" + state.Name);

        public override void OnUpdate(MachineState state, float time) => calls.Add($"{state.Name}({time})");

        public override void OnRelease() => calls.Add("released");
    }

    sealed class Leaver(Action onFirstExit) : StateListener
    {
        Action? next = onFirstExit;

        /// <summary>
        /// Takes the action out before running it. The action removes the state, which may lead
        /// back here, and the second call then finds null instead of recursing.
        /// </summary>
        public override void OnExit(MachineState state) => Interlocked.Exchange(ref next, null)?.Invoke();
    }

    public StateMachineTests()
    {
        machine.AddLayer("main");
        Add(machine.AddState("a", "main"));
        Add(machine.AddState("b", "main"));
        Add(machine.AddComposeState("c", "main"));
        Add(machine.AddSubState("c1", "main", "c"));
        Add(machine.AddSubState("c2", "main", "c"));
    }

    MachineState Add(MachineState? state, Action<MachineState>? onEnter = null)
    {
        // A refused state is null and fails the test at this point.
        state!.SetListener(new Recorder(calls, onEnter));
        return state;
    }

    void Expect(string expected)
    {
        Assert.Equal(expected, string.Join(" ", calls));
        calls.Clear();
    }

    [Fact]
    public void Transitions_leave_inner_states_first_and_remember_them()
    {
        Assert.True(machine.GotoState("a"));
        Assert.True(machine.GotoState("c"));
        Expect("+a -a +c");
        Assert.True(machine.GotoState("c1"));
        Assert.True(machine.GotoState("c2"));
        Expect("+c1 -c1 +c2");
        // The layer names its outer state, c, although c2 inside it is current as well.
        Assert.Equal(("c", true), (machine.CurrentStateName("main"), machine.IsCurrent(machine.GetStateId("c2"))));
        machine.Update(0.5f);
        Expect("c(0.5) c2(0.5)");
        Assert.True(machine.GotoState("b"));
        Assert.True(machine.GotoState("c"));
        // c was left while c2 was current, so going to c alone enters c2 again.
        Expect("-c2 -c +b -b +c +c2");
        machine.GotoState("b");
        calls.Clear();
        Assert.True(machine.GotoState("c1"));
        // The state asked for wins over the remembered one: c1 is entered, and c2 is not touched
        // on the way.
        Expect("-b +c +c1");
    }

    [Fact]
    public void A_current_state_is_entered_again_only_when_marked()
    {
        machine.GotoState("a");
        Assert.False(machine.GotoState("a"));
        machine.GetStateByName("a")!.SetReenterable(true);
        Assert.True(machine.GotoState("a"));
        Expect("+a -a +a");
        machine.GotoState("c");
        // For a compose state that is not marked, the answer depends on what it holds: true while
        // no inner state is current, false once c1 is.
        Assert.True(machine.GotoState("c"));
        machine.GotoState("c1");
        Assert.False(machine.GotoState("c"));
    }

    [Fact]
    public void A_go_to_from_an_enter_callback_ends_up_current()
    {
        // The inner go-to runs while the outer one is still inside its enter callback. Both report
        // success, and the state of the inner one stays.
        Add(machine.AddState("start", "main"), _ => Assert.True(machine.GotoState("b")));

        Assert.True(machine.GotoState("start"));

        Expect("+start -start +b");
        Assert.Equal("b", machine.CurrentStateName("main"));
    }

    [Fact]
    public void Guarded_changes_need_a_permission_and_an_unlocked_state()
    {
        var a = machine.GetStateByName("a")!;
        // With no current state there is nobody to ask for permission.
        Assert.True(machine.ChangeStateByName("a", force: false));
        // Force does not stand in for a permission; below, it does get past the lock.
        Assert.False(machine.ChangeStateByName("b", force: true));
        a.AddAllowedTargetName("b");
        a.Locked = true;
        Assert.False(machine.ChangeStateByName("b", force: false));
        Assert.True(machine.ChangeStateByName("b", force: true));
        // The two refused changes have called no listener.
        Expect("+a -a +b");

        machine.GetStateByName("b")!.AddAllowedTargetId(machine.GetStateId("c"));
        // A permission for c also covers its inner state c1. The step on to c2 is refused, since
        // nothing has allowed it.
        Assert.True(machine.ChangeStateByName("c1", force: false));
        Assert.False(machine.ChangeStateByName("c2", force: false));
        Assert.False(machine.ChangeStateByName("missing", force: true));
    }

    [Fact]
    public void Removing_a_compose_state_leaves_and_releases_it_with_all_it_holds()
    {
        machine.GotoState("c1");
        calls.Clear();

        machine.RemoveStateByName("c");

        Expect("-c1 -c released released released");
        Assert.Null(machine.CurrentStateName("main"));
        Assert.Null(machine.GetStateByName("c2"));
        // The ids 2 to 4 are free again, yet the next state gets 5.
        Assert.Equal(5, machine.AddState("later", "main")!.Id);
    }

    [Fact]
    public void A_state_may_remove_itself_while_it_is_being_removed()
    {
        machine.GotoState("a");
        machine.GetStateByName("a")!.SetListener(new Leaver(() => machine.RemoveStateByName("a")));

        machine.RemoveStateByName("a");

        // Four states are left, and the 60 added here bring them to the limit of 64. The last
        // would be refused if the removed state had kept its place.
        for (var i = 4; i < StateMachine.MaxStates; i++)
            Assert.NotNull(machine.AddState("later" + i, "main"));
    }

    [Fact]
    public void Scripts_can_live_in_a_state()
    {
        using var scripts = new LuaVmState();
        scripts.DoString("""
            log = ""
            function note(...) log = log .. table.concat({ ... }, ",") .. " " end
            states = { OnEnter = note, OnExit = 5 }
            """);
        var note = scripts.GetFunction("note")!;
        // The table has no update function, and its OnExit is a number. Neither may fail or write
        // to the log, so "a" appears there once, from its entry.
        machine.GetStateByName("a")!.SetLuaTable(scripts.GetTable("states")!);
        machine.GetStateByName("b")!.SetLuaFunctions(null, note, null);

        machine.GotoState("a");
        machine.Update(0.25f);
        machine.GotoState("b");
        machine.Update(0.25f);
        machine.RemoveStateByName("b");

        Assert.Equal("a b,0.25 ", scripts.DoString<string>("return log"));
        // The state owns the function it was given, and removing the state has disposed of it.
        Assert.False(note.IsAlive);
    }

    [Fact]
    public void Ids_are_limited_and_a_refused_state_takes_none()
    {
        Assert.Null(machine.AddState("x", "no layer"));
        Assert.Null(machine.AddSubState("x", "main", "a"));
        machine.AddLayer("other");
        // Layer 1 does not fit the parent c, which is in layer 0. Id 9 must stay free for the loop
        // below.
        Assert.Null(machine.AddSubStateById(9, 1, machine.GetStateId("c")));
        Assert.Null(machine.AddStateById(64, 0));
        // Ids 5 to 63 come without a gap, so the four refusals above have used up none.
        for (var id = 5; id < 64; id++)
            Assert.Equal(id, machine.AddState("s" + id, "other")!.Id);
        Assert.Null(machine.AddState("x", "main"));
        machine.RemoveState(7);
        Assert.Equal(7, machine.AddStateById(7, 1)!.Id);

        // Two layers exist already, and 14 more make 16, with ids 0 to 15.
        for (var layer = 2; layer < 16; layer++)
            Assert.True(machine.AddLayer("layer" + layer));
        Assert.False(machine.AddLayer("x"));
        Assert.False(machine.AddLayerWithId(16, "x"));
    }

    [Fact]
    public void A_new_listener_releases_the_old_one()
    {
        var state = machine.GetStateByName("a")!;
        state.SetListener(null);
        // The listener is already gone, so this releases nothing and the log holds one entry.
        state.SetListener(null);
        Expect("released");
        state.SetFlags(0xF0, on: false);
        state.SetFlags(0x10, on: true);
        // All 32 bits are set at first. Clearing 0xF0 leaves 0xFFFFFF0F, and setting 0x10 gives
        // 0xFFFFFF1F.
        Assert.Equal(0xFFFFFF1Fu, state.ActiveFlags());
        machine.GotoState("a");
        machine.LeaveCurrentState(0);
        Assert.Equal(StateMachine.None, machine.CurrentStateId(0));
    }
}
