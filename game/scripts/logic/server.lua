-- The connection to the game server. Whoever has logged in stays so: a lost connection is made again.
local messages = require 'logic.messages'

local server = {
  on = {}, -- functions by message number; they read the message with server.Read
  onState = function(state) end, -- hears 'playing', 'lost' and 'refused'
}

local client = NetClient.Instance()
local connection, name
local retryIn
local silence, sinceEcho = 0, 0 -- seconds

local connectTime = 10000 -- milliseconds; a name server that is silent takes the first half
local retryPause = 2 -- seconds, as those below
local echoPause, longestSilence = 5, 15

local function connect()
  if connection then
    client:Disconnect(connection) -- who presses twice does not wait for the first one
  end
  retryIn, silence = nil, 0
  -- What the version server has answered is there for scripts too.
  local host, port = ServerAnswer.GameServer:match('(.+):(%d+)')
  connection = client:ConnectAsyncDns(host, tonumber(port), connectTime)
end

function server.Start()
  client:Init()
  client:Start()
end

function server.LogIn(wanted)
  name = wanted
  connect()
end

function server.Stop()
  name = nil
  client:Stop()
end

-- Sends a message; the format names the kinds of its fields, see docs/network.md.
function server.Send(message, format, ...)
  if not server.isPlaying then
    return
  end
  MessageCodec.BeginMessage(message)
  if format then
    MessageCodec.PackFromLua(format, ...)
  end
  MessageCodec.Send(connection)
end

server.Read = MessageCodec.UnpackToLua

local function lose()
  server.isPlaying = false
  if name then
    retryIn = retryPause
    server.onState('lost')
  end
end

-- A network that is cut says nothing at all, so the server is asked for an echo now and then.
local function listen(seconds)
  silence, sinceEcho = silence + seconds, sinceEcho + seconds
  if sinceEcho > echoPause then
    sinceEcho = 0
    server.Send(messages.Echo)
  end
  if silence > longestSilence then
    client:Disconnect(connection)
    connection = nil
    lose()
  end
end

-- Events of the connection come within this call.
function server.Update(seconds)
  client:Update()
  if retryIn then
    retryIn = retryIn - seconds
    if retryIn <= 0 then
      connect()
    end
  elseif name then
    listen(math.min(seconds, 1)) -- after a pause the answer may still be on its way
  end
end

function server.OnConnect(isConnected, id)
  if id ~= connection then
    return
  end
  if not isConnected then
    lose()
    return
  end
  MessageCodec.BeginMessage(messages.Login)
  MessageCodec.PackFromLua('s32', name)
  MessageCodec.Send(connection)
end

function server.OnDisconnect(id)
  if id == connection then
    lose()
  end
end

function server.OnMessage(message, id)
  if id ~= connection then
    return
  end
  silence = 0
  local handle = server.on[message]
  if handle then
    handle()
  end
end

server.on[messages.Login] = function()
  local isWelcome = server.Read('CI') == 1
  server.isPlaying = isWelcome
  if not isWelcome then
    name = nil
  end
  server.onState(isWelcome and 'playing' or 'refused')
end

return server
