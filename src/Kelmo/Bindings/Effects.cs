using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(EffectManager), Entries = typeof(SingletonEntries<EffectManager>))]
[assembly: LuaMember(typeof(EffectManager), nameof(EffectManager.PreloadEffect), Numbers = true)]
[assembly: LuaClass("", typeof(Singleton<EffectManager>), Name = "EffectManagerSingleton")]
[assembly: LuaClass("EffectManager", typeof(EffectTextureRef))]

[assembly: LuaClass("", typeof(EffectSpawnParams))]
[assembly: LuaClass("", typeof(EntityEffect), New = LuaNew.None, Include = [typeof(EffectHandle)])]
[assembly: LuaDelegate("EntityEffect", typeof(EntityEffect.mSuccessCallBack))]

[assembly: LuaClass("", typeof(SceneEffect), Include = [typeof(EffectHandle)])]
[assembly: LuaDelegate("SceneEffect", typeof(SceneEffect.mSuccessCallBack))]
[assembly: LuaClass("", typeof(SceneEffectParams))]
[assembly: LuaClass("", typeof(SceneEffectPool), Entries = typeof(SingletonEntries<SceneEffectPool>))]
[assembly: LuaClass("", typeof(Singleton<SceneEffectPool>), Name = "SceneEffectPoolSingleton")]

[assembly: LuaClass("", typeof(ParticleSystemClipper), New = LuaNew.None)]
