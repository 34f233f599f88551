using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(GameDefines))]
[assembly: LuaClass("", typeof(ClientLog))]
[assembly: LuaClass("", typeof(HttpFormRequest))]
[assembly: LuaClass("", typeof(KeyedStringDescriptor))]
[assembly: LuaDelegate("DesktopHostBridge", typeof(DesktopHostBridge.HttpDelegate))]
