using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(AoiManager), Entries = typeof(SingletonEntries<AoiManager>))]
[assembly: LuaClass("", typeof(Singleton<AoiManager>), Name = "AoiManagerSingleton")]
[assembly: LuaDelegate("AoiManager", typeof(AoiManager.aoiDelegate))]

[assembly: LuaClass("", typeof(EntityManager), Entries = typeof(SingletonEntries<EntityManager>))]
[assembly: LuaClass("", typeof(Singleton<EntityManager>), Name = "EntityManagerSingleton")]
[assembly: LuaClass("", typeof(SceneEntity))]
[assembly: LuaClass("", typeof(EffectAttachInfo))]
[assembly: LuaClass("", typeof(CharacterPlaneShadow), Entries = typeof(ComponentEntries<CharacterPlaneShadow>))]
[assembly: LuaClass("", typeof(CharacterShadow), Entries = typeof(ComponentEntries<CharacterShadow>))]
