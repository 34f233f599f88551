-- All texts of the loading screen. A game's own file may leave some out: they stay as they are here.
LoadingText = {
  Start = "Starting",
  Hint = "",
  FirstRun = "Getting ready for the first time",
  AskingServer = "Looking for updates",
  PreparingDownload = "Getting ready to download",
  ConfirmingDownload = "Waiting for your answer",
  Downloading = "Downloading",
  Downloaded = "",
  Total = "MB of",
  Speed = "MB,",
  SpeedUnit = "KB/s",
  Unpacking = "Unpacking",
  Finishing = "Nearly there",
  RestartNotice = "The update is complete. The game has to start again.",

  -- Dialogs.
  Confirm = "OK",
  Cancel = "Cancel",
  PrivacyQuestion = "Do you accept the privacy terms of this game?",
  DownloadSize = "Download",
  DownloadSizeEnd = "MB now?",
  ClearCache = "Repair the game",
  ClearCacheQuestion = "All downloaded files are deleted and fetched again. Go on?",

  -- A newer program is to be had, or needed.
  AppUpdateTitle = "",
  AppUpdateConfirm = "Update",
  AppUpdateCancel = "Later",
  AppUpdateOptional = "There is a new version of the game.",
  AppUpdateForced = "This version of the game is too old.",

  -- Stands before the number of an error.
  ErrorCode = "Error",

  -- Errors of the update.
  DownloadFailed = "A file could not be downloaded.",
  WrongConfiguration = "The server does not know this version.",
  NoAnswer = "The server does not answer.",
  WrongParameter = "The server does not understand the game.",
  Cancelled = "The game cannot start without the update.",
  ServerUpdates = "The server is being updated. Please try again soon.",
  NoStorage = "There is no storage to write to.",
  NoNetwork = "There is no network.",
  NoSpace = "There is not enough free storage for the update.",
  ReleaseFailed = "The installed files could not be unpacked.",
  PlatformFailed = "The platform reports an error.",
  TimeOut = "The download takes too long.",
  WrongFile = "A downloaded file is damaged.",
  ScriptFailed = "The game's scripts cannot start.",
  ExtractFailed = "The update could not be unpacked.",

  -- What the player can do about them; the first two are followed by the folder.
  FreeSpace = "Delete some files, then come back to this window. The game needs room in",
  AllowWriting = "Come back to this window when the game may write to",
  InstallAgain = "Please install the game again.",
  StartLater = "Start the game again later: an update may mend it.",
  TryAgain = "Come back to this window to try again.",
}
