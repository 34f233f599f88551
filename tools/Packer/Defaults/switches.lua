-- A switch that is missing here is off, whatever the client's own default.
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
    WorkerCount = 3,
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
}
