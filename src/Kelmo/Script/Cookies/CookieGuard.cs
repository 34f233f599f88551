using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// The metatable of the scripts' cookie table: new entries that cannot be stored are left out, with a line in the log.
/// Keys are numbers or texts, values also booleans and tables of the same, with up to 50 tables below one value.
/// </summary>
sealed class CookieGuard
{
    const int MaxTables = 50;

    readonly LuaTableRef metatable;

    public CookieGuard(LuaVmState state)
    {
        var L = state.Running;
        LuaStackOps.PushTable(L);
        LuaStackOps.PushString(L, "__newindex");
        LuaStackOps.PushFunction(L, Store);
        LuaStackOps.SetRaw(L, -3);
        metatable = LuaStackOps.CheckLuaTable(L, -1)!;
        LuaStackOps.Drop(L, 1);
    }

    /// <summary>Guards the table on top.</summary>
    public void Protect(nint L)
    {
        LuaStackOps.PushLuaReference(L, metatable);
        LuaStackOps.SetMetatable(L);
    }

    int Store(nint L)
    {
        if (FindObstacle(L) is { } obstacle)
        {
            ClientLog.TellAuthor("Not kept as a cookie: {0}", obstacle);
            return 0;
        }

        LuaStackOps.SetRaw(L, 1);
        return 0;
    }

    string? FindObstacle(nint L)
    {
        if (LuaStackOps.Count(L) != 3 || LuaStackOps.TypeAt(L, 1) != LuaType.Table)
            return "it needs a table, a key and a value";
        if (CheckEntry(L, 2, 3) is { } obstacle)
            return obstacle;
        if (LuaStackOps.TypeAt(L, 3) != LuaType.Table)
            return null;
        var tables = 0;
        LuaStackOps.Reserve(L, 4 * MaxTables);
        obstacle = CheckTable(L, ref tables);
        if (obstacle is null)
            Protect(L);
        return obstacle;
    }

    /// <summary>Checks the table on top and all below it; those that hold tables are guarded as well.</summary>
    string? CheckTable(nint L, ref int tables)
    {
        var table = LuaStackOps.Count(L);
        var holdsTables = false;
        LuaStackOps.PushNil(L);
        while (LuaStackOps.Next(L, table))
        {
            if (CheckEntry(L, table + 1, table + 2) is { } obstacle)
                return obstacle;
            if (LuaStackOps.TypeAt(L, -1) == LuaType.Table)
            {
                if (++tables > MaxTables)
                    return $"more than {MaxTables} tables in one value";
                if (CheckTable(L, ref tables) is { } deeper)
                    return deeper;
                holdsTables = true;
            }

            LuaStackOps.Drop(L, 1);
        }

        if (holdsTables)
            Protect(L);
        return null;
    }

    static string? CheckEntry(nint L, int key, int value)
    {
        if (LuaStackOps.TypeAt(L, key) is not LuaType.String && !IsNumber(L, key))
            return $"a key of type {LuaStackOps.TypeAt(L, key)}";

        // Nil reaches this when a script clears what is not there.
        return LuaStackOps.TypeAt(L, value)
            is LuaType.Nil or LuaType.Number or LuaType.String or LuaType.Boolean or LuaType.Table
            ? null
            : $"a value of type {LuaStackOps.TypeAt(L, value)}";
    }

    static bool IsNumber(nint L, int index) =>
        LuaStackOps.TypeAt(L, index) == LuaType.Number && !double.IsNaN(LuaStackOps.ToNumber(L, index));
}
