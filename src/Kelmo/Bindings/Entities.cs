using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(AoiManager))]
[assembly: LuaClass("", typeof(Singleton<AoiManager>), Name = "AoiManagerSingleton")]
