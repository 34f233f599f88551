using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(ModelViewManager), Entries = typeof(SingletonEntries<ModelViewManager>))]
[assembly: LuaClass("", typeof(Singleton<ModelViewManager>), Name = "ModelViewManagerSingleton")]
[assembly: LuaClass("", typeof(ModelView))]
[assembly: LuaClass("", typeof(ModelPreview))]
[assembly: LuaClass("", typeof(ModelDragRotate))]
[assembly: LuaClass("", typeof(ModelRotateHelp))]
