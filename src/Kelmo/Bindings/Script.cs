using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(Singleton<CookieManager>), Name = "CookieManagerSingleton")]
[assembly: LuaClass("CookieManagerSpace", typeof(CookieManager))]

[assembly: LuaClass("", typeof(FrameRateMonitor), Entries = typeof(SingletonEntries<FrameRateMonitor>))]
[assembly: LuaClass("", typeof(Singleton<FrameRateMonitor>), Name = "FrameRateMonitorSingleton")]
[assembly: LuaClass("", typeof(PowerSaveMode), Entries = typeof(SingletonEntries<PowerSaveMode>), New = LuaNew.None)]

[assembly: LuaClass("", typeof(MonoHelper))]
[assembly: LuaDelegate("MonoHelper", typeof(MonoHelper.gameObjectDelegate))]
[assembly: LuaClass("", typeof(MonoVisible))]
[assembly: LuaClass("", typeof(SceneTouchLayer))]
[assembly: LuaClass("", typeof(Singleton<SceneTouchLayer>), Name = "SceneTouchLayerSingleton")]
