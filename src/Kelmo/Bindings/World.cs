using Kelmo;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(AStarPoint), Hide = [nameof(AStarPoint.Equals)])]
[assembly: LuaClass("", typeof(PathSegment))]
[assembly: LuaClass("", typeof(Singleton<NavigationManager>), Name = "NavigationManagerSingleton")]
[assembly: LuaClass("", typeof(NavigationManager), Entries = typeof(SingletonEntries<NavigationManager>))]
[assembly: LuaClass("", typeof(SceneCacheControl), Entries = typeof(SingletonEntries<SceneCacheControl>))]
[assembly: LuaClass("", typeof(Singleton<SceneCacheControl>), Name = "SceneCacheControlSingleton")]
[assembly: LuaClass("", typeof(TerrainHelper))]
[assembly: LuaMember(typeof(TerrainHelper), nameof(TerrainHelper.ChangeScene), Name = "ChangeSceneSimple")]
[assembly: LuaMember(typeof(TerrainHelper), nameof(TerrainHelper.IsSwitching), Name = "IsChangingScene")]
[assembly: LuaMember(typeof(NavigationManager), nameof(NavigationManager.SetDynamicObstacleLine), Name = "SetDynamicObstacle")]
[assembly: LuaMember(typeof(NavigationManager), nameof(NavigationManager.SetDynamicObstacleQuad), Name = "SetDynamicObstacle")]
[assembly: LuaMember(typeof(NavigationManager), nameof(NavigationManager.IsCellBlocked), Name = "IsPointBlocked")]
[assembly: LuaMember(typeof(NavigationManager), nameof(NavigationManager.CellHasFlag4), Name = "PointHasFlag4")]
[assembly: LuaMember(typeof(NavigationManager), nameof(NavigationManager.CellHasFlag16), Name = "PointHasFlag16")]
[assembly: LuaMember(typeof(NavigationManager), nameof(NavigationManager.CellHasFlag64), Name = "PointHasFlag64")]
[assembly: LuaMember(typeof(NavigationManager), nameof(NavigationManager.CellHasFlag64B), Name = "PointHasFlag64B")]
