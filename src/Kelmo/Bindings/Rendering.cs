using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("Engine", typeof(Camera))]
[assembly: LuaMember(typeof(Camera), nameof(Camera.Current), Name = nameof(Camera.Current))]
[assembly: LuaDelegate("Engine.Camera", typeof(Action<Camera>), Name = "CameraCallback")]
[assembly: LuaClass("Engine", typeof(Renderer))]
[assembly: LuaClass("Engine", typeof(MeshRenderer))]
[assembly: LuaClass("Engine", typeof(RenderSettings), Entries = typeof(LuaEquality))]
[assembly: LuaClass("Engine", typeof(Material), Include = [typeof(PropertyAccessors)])]
[assembly: LuaClass("Engine", typeof(Shader), New = LuaNew.None)]
[assembly: LuaClass("Engine", typeof(Texture), New = LuaNew.None)]
[assembly: LuaClass("Engine", typeof(Texture2D))]
[assembly: LuaClass("Engine", typeof(RenderTexture))]
