-- All switches. The switches.lua of a game names only those that it wants otherwise.
Switches = {
  ClientLog = {
    LogEnabled = 1,
    FileLogEnabled = 1,
    AgentLogEnabled = 1,
    RemoteLogEnabled = 0,
    ScriptSwitch = 1,
  },
  RemoteLogClient = {
    Address = "",
    Port = 0,
  },
  ClientConfig = {
    ScriptSwitch = 1,
    UpdateCheckMode = 1,
    EffectLoadMode = 0,
    LoadingBackgrounds = "bg0.png",
  },
  ResourceIndexManager = {
    DirectFileRead = 0,
    VerifyMd5 = 1,
    IndexMaintenance = 1,
    DownloadMode = 1,
    MaxDownloads = 3,
  },
  DownloadManager = {
    Timeout = 120,
  },
  UpdateDownloadManager = {
    SyncInterval = 3,
  },
  HttpWorkerPool = {
    WorkerCount = 2,
  },
  PlatformMsgHandler = {
    is_pop_window = 1,
    is_open_crash_report = 0,
    is_open_own_crash_report = 0,
  },
  FileReleaseState = {
    ReleaseFolders = "",
  },
  StatHelper = {
    ErrorPrint = 0,
    upload_lua_error = 0,
    enable_gui = 0,
    enable_gui_detail = 0,
    display_stats_performance = 0,
    ShowMemory = 0,
    LogFrameRate = 0,
  },
  StatManager = {
    MemoryStats = 0,
    MemoryStatsPeriod = 25,
    TimingEnabled = 0,
    StatisticsLog = 0,
  },
  KelmoProxy = {
    upload_host_error = 0,
    GCDelayTime = 0,
  },
  LuaObjectTranslator = {
    ObjectTracking = 0,
  },
}
