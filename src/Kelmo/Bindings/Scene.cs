using Kelmo;
using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(Int64BitOps))]
[assembly: LuaClass("Engine", typeof(SceneObject))]
[assembly: LuaClass("Engine", typeof(Component))]
[assembly: LuaClass("Engine", typeof(SwitchableComponent))]
[assembly: LuaClass("Engine", typeof(ScriptComponent))]
[assembly: LuaClass("Engine", typeof(Transform), New = LuaNew.None)]
[assembly: LuaClass("Engine", typeof(Rect))]
[assembly: LuaClass("Engine", typeof(Matrix4x4))]
[assembly: LuaClass("Engine", typeof(Resolution), New = LuaNew.Zero)]
[assembly: LuaClass("Engine", typeof(Keyframe))]
[assembly: LuaClass("Engine", typeof(AnimationCurve))]
