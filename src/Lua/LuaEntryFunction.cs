namespace Kelmo.Lua;

/// <summary>A function that scripts call: it finds its arguments on the stack and answers how many results it left there.</summary>
public delegate int LuaEntryFunction(nint L);
