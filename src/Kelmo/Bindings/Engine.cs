using Kelmo;
using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("Engine", typeof(SceneObject))]
[assembly: LuaMember(typeof(SceneObject), nameof(SceneObject.Self), Name = "SceneObject")]
[assembly: LuaClass("Engine", typeof(Component), Hide = [nameof(Component.Name)])]
[assembly: LuaClass("Engine", typeof(SwitchableComponent))]
[assembly: LuaClass("Engine", typeof(ScriptComponent))]
[assembly: LuaClass("Engine", typeof(Transform), New = LuaNew.None, Include = [typeof(TransformTweens), typeof(TweenShortcuts)])]
[assembly: LuaClass("Engine", typeof(GameClock), Name = "Time")]
[assembly: LuaClass("Engine", typeof(Application))]
[assembly: LuaClass("Engine", typeof(Input), Entries = typeof(InputEntries))]
[assembly: LuaClass("Engine", typeof(Screen))]
[assembly: LuaClass("Engine", typeof(SystemInfo))]
[assembly: LuaClass("Engine", typeof(Resources))]
[assembly: LuaClass("Engine", typeof(TextAsset))]
[assembly: LuaClass("Engine", typeof(Font))]
[assembly: LuaClass("Engine", typeof(Rect))]
[assembly: LuaClass("Engine", typeof(Matrix4x4))]
[assembly: LuaClass("Engine", typeof(Resolution), New = LuaNew.Zero)]
[assembly: LuaClass("Engine", typeof(Keyframe))]
[assembly: LuaClass("Engine", typeof(AnimationCurve))]

[assembly: LuaDelegate("Engine.Application", typeof(Application.AdvertisingIdCallback))]
[assembly: LuaDelegate("Engine.Application", typeof(Application.LowMemoryCallback))]
[assembly: LuaDelegate("Engine.Application", typeof(Application.LogCallback))]

[assembly: LuaDelegate("Engine.Callbacks", typeof(Action), Name = "Callback")]
[assembly: LuaDelegate("Engine.Callbacks", typeof(Action<bool>), Name = "BoolCallback")]
[assembly: LuaDelegate("Engine.Font", typeof(Action), Name = "TextureRebuiltCallback")]
[assembly: LuaDelegate("Delegates", typeof(Action<Font>), Name = "FontAction")]
[assembly: LuaDelegate("Delegates", typeof(Func<LogKind, object, bool>), Name = "LogFilter")]
