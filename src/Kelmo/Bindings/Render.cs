using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(GraphicsQuality), New = LuaNew.None)]
[assembly: LuaClass("GraphicsQuality", typeof(QualityProfile))]
