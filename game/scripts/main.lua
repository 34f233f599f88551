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

-- Called when the game loses the player's attention and when it has it again.
function Game.Pause() end

-- Called in place of Start after the client has restarted its scripts.
Game.Reconnect = play.Begin
