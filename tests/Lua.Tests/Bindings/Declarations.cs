using Kelmo.Engine;
using Kelmo.Lua;
using Kelmo.Lua.Tests;

[assembly: LuaClass("Engine", typeof(SceneObject))]
[assembly: LuaClass("Engine", typeof(Component))]
[assembly: LuaClass("Engine", typeof(Transform), New = LuaNew.None)]
[assembly: LuaClass("Engine", typeof(Rect))]
[assembly: LuaClass("Engine", typeof(Matrix4x4))]
[assembly: LuaClass("Engine", typeof(Keyframe))]
[assembly: LuaClass("Engine", typeof(AnimationCurve))]
[assembly: LuaClass("", typeof(Sample), Include = [typeof(SampleExtensions)], Hide = [nameof(Sample.Hidden)])]
[assembly: LuaMember(typeof(Sample), nameof(Sample.Pick), Numbers = true)]
[assembly: LuaMember(typeof(Sample), nameof(Sample.Find), NilOnFalse = true)]
[assembly: LuaMember(typeof(Sample), nameof(Sample.Reorder), Order = [1, 0])]
[assembly: LuaMember(typeof(Sample), nameof(Sample.CountAll), Name = "Count", Also = "Amount")]
[assembly: LuaMember(typeof(Sample), nameof(Sample.CountSome), Name = "Count")]
[assembly: LuaClass("", typeof(SampleLibrary))]
[assembly: LuaDelegate("Sample", typeof(SampleHandler))]
