-- Where the client finds its servers, and how it is known there. Texts are quoted, switches are 0 or 1.
Settings = {
  ChannelName = "local",
  ClientLabel = "kelmo",
  BuildLabel = "sample",
  VersionServerUrl = "http://127.0.0.1:8680/version",
  BackupVersionServerUrl = "http://127.0.0.1:8680/version",
  RequestTag = "kelmo",
  NoVersionStore = 0,
  ReviewMethod = 0,
  SceneDownload = 1,
  OnDemandDownload = 1,
  WebLogUrl = "http://127.0.0.1:8680/weblog",
  ResourceLevel = 50,
  -- Somebody who blinks is so bright at these frames. In between it changes evenly.
  BlinkFrames = "3 8 11 16 19 28",
  BlinkValues = "3 1 3 1 3 1",
}

PlatformTable = {
  common = {
    open_own_crash_report = 0,
    open_crash_report = 0,
  },
}
