using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("Engine", typeof(SceneObject))]
[assembly: LuaMember(typeof(SceneObject), nameof(SceneObject.Self), Name = "SceneObject")]
[assembly: LuaClass("Engine", typeof(Component), Hide = [nameof(Component.Name)])]
[assembly: LuaClass("Engine", typeof(SwitchableComponent))]
[assembly: LuaClass("Engine", typeof(ScriptComponent))]
[assembly: LuaClass("Engine", typeof(Transform), New = LuaNew.None)]
[assembly: LuaClass("Engine", typeof(GameClock), Name = "Time")]
[assembly: LuaClass("Engine", typeof(Application))]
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
