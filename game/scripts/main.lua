-- The host calls the functions of Game. What they do lies in the modules; logic/play.lua is the place to start reading.
local crowd = require 'world.crowd'
local play = require 'logic.play'
local server = require 'logic.server'

Game = {
  Start = play.Begin,
  Update = play.Update,
  OnConnect = function(isConnected, _, id) server.OnConnect(isConnected, id) end,
  OnDisconnect = server.OnDisconnect,
  OnMessage = server.OnMessage,
  Quit = server.Stop,
  TraceEntity = debug.traceback,
}

function Game.LateUpdate(seconds) end

-- Both are called when the window is put away, and again when it is back; only the second one is told which.
function Game.Pause() end

function OnBackstageFlag(isAway)
  local sounds = SoundManager.Instance()
  if isAway then
    sounds:PauseAll()
  else
    sounds:ResumeAll()
  end
end

-- Called in place of Start after the host has loaded all scripts anew. What the old ones had made is still there.
function Game.Reconnect()
  local root = UI.UIRoot.Instance
  for layer = 0, 9 do
    local shown = root:GetLayerPanels(layer)
    for i = shown.Count - 1, 0, -1 do
      root:ClosePanel(shown:Get(i))
    end
  end
  crowd.Forget()
  play.Begin()
end
