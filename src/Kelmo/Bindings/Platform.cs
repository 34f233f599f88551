using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(PlatformInfo), Entries = typeof(SingletonEntries<PlatformInfo>))]
[assembly: LuaClass("", typeof(Singleton<PlatformInfo>), Name = "PlatformInfoSingleton")]
[assembly: LuaClass("", typeof(PlatformSdkBridge), Entries = typeof(SingletonEntries<PlatformSdkBridge>))]
[assembly: LuaClass("", typeof(Singleton<PlatformSdkBridge>), Name = "PlatformSdkBridgeSingleton")]
[assembly: LuaMember(typeof(PlatformSdkBridge), nameof(PlatformSdkBridge.EmptyQuery), Name = "CallJava")]
[assembly: LuaClass("", typeof(SoundManager), Entries = typeof(SingletonEntries<SoundManager>))]
[assembly: LuaClass("", typeof(Singleton<SoundManager>), Name = "SoundManagerSingleton")]
[assembly: LuaClass("", typeof(UILoadPanel))]
[assembly: LuaClass("", typeof(StatHelper), Include = [typeof(EffectStatistics)])]
[assembly: LuaClass("StatManager", typeof(StatManager))]
