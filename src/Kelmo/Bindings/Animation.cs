using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("Engine", typeof(Animator))]
[assembly: LuaClass("Engine", typeof(Animation))]
[assembly: LuaMember(typeof(Animation), nameof(Animation.Play), Numbers = true)]
[assembly: LuaClass("Engine", typeof(Motion), New = LuaNew.None)]
[assembly: LuaClass("Engine", typeof(AnimationClip))]
[assembly: LuaClass("Engine", typeof(Keyframe))]
[assembly: LuaClass("Engine", typeof(AnimationCurve))]
