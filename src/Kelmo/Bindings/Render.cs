using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(GraphicsQuality), Static = true, New = LuaNew.None)]
[assembly: LuaClass("GraphicsQuality", typeof(QualityProfile))]

[assembly: LuaClass("", typeof(CameraEffectControl), Static = true)]
[assembly: LuaClass("", typeof(ScreenEffectManager))]
[assembly: LuaClass("", typeof(ScreenEffectBase))]
[assembly: LuaClass("", typeof(ImageEffectBase))]
[assembly: LuaClass("", typeof(MotionBlurScreenEffect))]
[assembly: LuaClass("", typeof(TimedBlurPass))]
