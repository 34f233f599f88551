-- The host calls the functions of Game. What they do lies in the modules; logic/play.lua is the place to start reading.
local play = require 'logic.play'
local server = require 'logic.server'

Game = {
  Start = play.Begin,
  Update = play.Update,
  OnConnect = function(isConnected, _, id) server.OnConnect(isConnected, id) end,
  OnDisconnect = server.OnDisconnect,
  OnMessage = server.OnMessage,
  Quit = server.Stop,
}

function Game.LateUpdate(seconds) end

-- Called when the game is put away, and again when it is taken up.
local isAway = false
function Game.Pause()
  isAway = not isAway
  local sounds = SoundManager.Instance()
  if isAway then
    sounds:PauseAll()
  else
    sounds:ResumeAll()
  end
end

-- Called in place of Start after the client has restarted its scripts.
Game.Reconnect = play.Begin
