-- The host calls the functions of Game. What they do lies in the modules; logic/play.lua is the place to start reading.

-- After a restart in place all scripts run anew. Here Game is still that of the old ones, who know what they have made.
if Game then
  Game.End()
end

local crowd = require 'world.crowd'
local numbers = require 'ui.numbers'
local overhead = require 'ui.overhead'
local play = require 'logic.play'
local portrait = require 'ui.portrait'
local server = require 'logic.server'
local sky = require 'world.sky'

Game = {
  Start = play.Begin,
  Reconnect = play.Begin, -- in place of Start after a restart in place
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

-- Leaves nothing of these scripts behind.
function Game.End()
  server.Stop()
  Tweening.Tweens.TweenManager.KillAll()
  sky.Forget()
  overhead.Clear()
  numbers.Clear()
  portrait.Close()
  crowd.Forget()
  local root = UI.UIRoot.Instance
  for layer = 0, 9 do
    local shown = root:GetLayerPanels(layer)
    for i = shown.Count - 1, 0, -1 do
      root:ClosePanel(shown:Get(i))
    end
  end
end
