using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(GameDefines), Static = true)]
[assembly: LuaClass("", typeof(Int64BitOps))]
[assembly: LuaClass("", typeof(ClientUtil), Include = [typeof(ClientPaths)])]
[assembly: LuaMember(typeof(ClientUtil), nameof(ClientUtil.PlayVideo), Also = "PlayVideoFile")]
[assembly: LuaMember(typeof(Singleton<>), nameof(Singleton<object>.Current), Name = "CurrentInstance")]
[assembly: LuaClass("", typeof(ClientLog))]
[assembly: LuaMember(typeof(ClientLog), nameof(ClientLog.StatLog), Exact = true)]
[assembly: LuaClass("", typeof(HttpFormRequest))]
[assembly: LuaClass("", typeof(KeyedStringDescriptor))]
[assembly: LuaClass("", typeof(WwwTransfer))]
[assembly: LuaClass("", typeof(InspectorField))]
[assembly: LuaClass("", typeof(ObjectInspector))]
[assembly: LuaDelegate("DesktopHostBridge", typeof(DesktopHostBridge.HttpDelegate))]

[assembly: LuaDelegate("Delegates", typeof(Action))]
[assembly: LuaDelegate("Delegates", typeof(Action<bool>), Name = "BoolAction")]
[assembly: LuaDelegate("Delegates", typeof(Func<bool>), Name = "BoolFunction")]
