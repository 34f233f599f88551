using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(Singleton<CookieManager>), Name = "CookieManagerSingleton")]
[assembly: LuaClass("CookieManagerSpace", typeof(CookieManager))]
