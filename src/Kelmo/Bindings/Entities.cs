using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(AoiManager))]
[assembly: LuaClass("", typeof(Singleton<AoiManager>), Name = "AoiManagerSingleton")]
[assembly: LuaDelegate("AoiManager", typeof(AoiManager.aoiDelegate))]
