using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(MessageCodec), Static = true, Entries = typeof(MessageCodecEntries))]
[assembly: LuaClass("", typeof(NetClient), Entries = typeof(SingletonEntries<NetClient>))]
[assembly: LuaClass("", typeof(Singleton<NetClient>), Name = "NetClientSingleton")]
[assembly: LuaClass("", typeof(KeepAliveSender))]
[assembly: LuaClass("", typeof(Singleton<KeepAliveSender>), Name = "KeepAliveSenderSingleton")]
