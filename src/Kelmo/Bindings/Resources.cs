using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(PatchHelper), Entries = typeof(SingletonEntries<PatchHelper>))]
[assembly: LuaClass("", typeof(Singleton<PatchHelper>), Name = "PatchHelperSingleton")]
[assembly: LuaClass("", typeof(ResStatistics))]
[assembly: LuaClass("", typeof(BundleAssetHelper))]
[assembly: LuaClass("", typeof(BundleBatchHelper))]
[assembly: LuaClass("", typeof(ShaderRegistry), Entries = typeof(SingletonEntries<ShaderRegistry>))]
[assembly: LuaClass("", typeof(Singleton<ShaderRegistry>), Name = "ShaderRegistrySingleton")]
[assembly: LuaDelegate("ShaderRegistry", typeof(ShaderRegistry.ShaderFindComplete))]
[assembly: LuaDelegate("ShaderRegistry", typeof(ShaderRegistry.AllShaderFindComplete))]
