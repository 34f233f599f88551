using Kelmo.Engine;
using Kelmo.Lua;

[assembly: LuaClass("Engine", typeof(UiRect))]
[assembly: LuaClass("Engine", typeof(Canvas))]
[assembly: LuaClass("Engine.Pointing", typeof(UiComponent))]
[assembly: LuaClass("Engine.UI", typeof(AspectRatioFitter))]
[assembly: LuaClass("Engine.UI", typeof(ContentSizeFitter))]
[assembly: LuaClass("Engine.UI", typeof(LayoutElement))]
[assembly: LuaClass("Engine.UI", typeof(LayoutGroup))]
[assembly: LuaClass("Engine.UI", typeof(LinearLayoutGroup))]
[assembly: LuaClass("Engine.UI", typeof(GridLayoutGroup))]
[assembly: LuaClass("Engine.UI", typeof(HorizontalLayoutGroup))]
[assembly: LuaClass("Engine.UI", typeof(VerticalLayoutGroup))]
