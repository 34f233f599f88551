using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(GameDefines), Static = true)]
[assembly: LuaClass("", typeof(Int64BitOps))]
[assembly: LuaClass("", typeof(ClientUtil), Hide =
[
    nameof(ClientUtil.PersistentRoot), nameof(ClientUtil.StreamingAssetsRoot), nameof(ClientUtil.TempCacheRoot),
    nameof(ClientUtil.Md5OfFile),
])]
[assembly: LuaMember(typeof(ClientUtil), nameof(ClientUtil.Md5OfOwnFile), Name = nameof(ClientUtil.Md5OfFile))]
[assembly: LuaMember(typeof(ClientUtil), nameof(ClientUtil.OwnPersistentRoot), Name = nameof(ClientUtil.PersistentRoot))]
[assembly: LuaMember(
    typeof(ClientUtil), nameof(ClientUtil.OwnStreamingAssetsRoot), Name = nameof(ClientUtil.StreamingAssetsRoot))]
[assembly: LuaMember(typeof(ClientUtil), nameof(ClientUtil.OwnTempCacheRoot), Name = nameof(ClientUtil.TempCacheRoot))]
[assembly: LuaMember(typeof(ClientUtil), nameof(ClientUtil.PlayVideo), Also = "PlayVideoFile")]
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
