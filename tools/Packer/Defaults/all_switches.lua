-- All switches. The switches.lua of a game names only those that it wants otherwise.
Switches = {
  ClientLog = {
    LogEnabled = 1,
    FileLogEnabled = 1,
    ScriptSwitch = 1,
  },
  ClientConfig = {
    ScriptSwitch = 1,
    LoadingBackgrounds = "bg0.png",
  },
  ResourceIndexManager = {
    VerifyMd5 = 1,
    IndexMaintenance = 1,
    DownloadMode = 1,
    MaxDownloads = 3,
  },
  UpdateDownloadManager = {
    SyncInterval = 3,
  },
  HttpWorkerPool = {
    WorkerCount = 2,
  },
  PlatformMsgHandler = {
    is_pop_window = 1,
  },
  FileReleaseState = {
    ReleaseFolders = "",
  },
  StatHelper = {
    ErrorPrint = 0,
    enable_gui = 0,
    ShowMemory = 0,
    LogFrameRate = 0,
  },
  StatManager = {
    MemoryStats = 0,
    TimingEnabled = 0,
    StatisticsLog = 0,
  },
  KelmoProxy = {
    upload_host_error = 0,
  },
  LuaObjectTranslator = {
    ObjectTracking = 0,
  },
}
