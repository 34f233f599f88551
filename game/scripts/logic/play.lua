-- The course of the game: log in, enter the scene that the server names, play there, enter the next one.
local bag = require 'ui.bag'
local chat = require 'ui.chat'
local crowd = require 'world.crowd'
local errands = require 'logic.errands'
local events = require 'logic.events'
local hero = require 'logic.hero'
local hud = require 'ui.hud'
local login = require 'ui.login'
local messages = require 'logic.messages'
local notice = require 'ui.notice'
local overhead = require 'ui.overhead'
local place = require 'world.place'
local server = require 'logic.server'
local sky = require 'world.sky'
local steering = require 'logic.steering'
local view = require 'world.view'
local walking = require 'logic.walking'

local play = {}

local firstScene = 'village' -- behind the login; whoever renames it does so here as well as in world.json
local isArriving = false

-- What the client keeps between two runs. The server keeps everything else.
local cookies = CookieManagerSpace.CookieManager.Instance()
local function lastName()
  cookies:LoadCookie('player', nil)
  return Cookies.player and Cookies.player.name or ''
end

local function logIn(name)
  Cookies.player = { name = name }
  cookies:SaveCookie('player', 'player', nil)
  server.LogIn(name)
end

function play.Begin()
  server.Start()
  crowd.Start()
  steering.Start()
  place.Enter(firstScene, function()
    notice.Hide()
    UILoadPanel.Instance:Release()
    login.Open(lastName(), logIn)
  end, function(part, text) notice.Show(text, part) end)
end

function play.Update(seconds)
  server.Update(seconds)
  login.Update()
  if place.isChanging then
    place.Update(seconds)
    return
  end
  sky.Update()
  steering.Update(seconds, not chat.IsWriting())
  crowd.Update(seconds)
  hero.Update()
  if not bag.IsOpen() and not chat.IsOpen() then -- else the wheel scrolls them
    view.ComeNearer(Engine.Input.ScrollDelta.y)
  end
  if crowd.hero then
    walking.Update()
    view.Follow(crowd.hero.position, crowd.hero.isRiding, seconds)
    hud.PointFrom(crowd.hero.position)
  end
  overhead.Update(crowd.actors, crowd.hero)
  if isArriving and crowd.hero and sky.isKnown then
    isArriving = false
    notice.Hide()
  end
  if Engine.Input.WasButtonPressed('Cancel') then
    play.StepBack()
  end
end

-- Closes what was opened last, or lets go of whoever is chosen.
function play.StepBack()
  if bag.IsOpen() then
    bag.Toggle()
  elseif chat.IsOpen() then
    chat.Toggle()
  else
    hero.Choose(nil)
  end
end

server.onState = function(state)
  if state == 'refused' and events.ownNumber then
    isArriving, events.ownNumber = false, nil
    hero.Choose(nil)
    crowd.Clear() -- the keys write a name now
    notice.Hide()
    login.Open(lastName(), logIn, 'This name plays elsewhere now')
  elseif state == 'refused' then
    login.Say('Another name, please')
  elseif state == 'lost' then
    login.Say('The server does not answer')
    if events.ownNumber then
      notice.Show('Connection lost. Trying again ...')
    end
  end
end

-- What cannot be downloaded may belong to another release meanwhile, or to this one as it was before somebody mended it: a
-- restart in place fetches what is new.
place.onFailure = function()
  server.Send(messages.Release)
end

server.on[messages.Release] = function()
  local number, list = server.Read('Is32')
  if number ~= ServerAnswer.ServerResVersion or list ~= ServerAnswer.ManifestMd5 then
    PlatformSdkBridge.Instance():Restart()
  end
end

-- The server has put the hero somewhere. It names everybody there once the scene stands.
server.on[messages.Enter] = function()
  local number, scene = server.Read('Is16ff')
  events.ownNumber = number
  hero.Choose(nil)
  crowd.Clear()
  overhead.Clear()
  view.Forget()
  sky.Forget()
  hud.ShowLine('way', nil) -- not every scene has a gate
  login.Close()

  isArriving = true
  local function arrive()
    overhead.Open()
    hud.Open {
      attack = function() hero.Attack(false) end,
      skill = function() hero.Attack(true) end,
      ride = hero.Ride,
      task_shade = errands.GoOn,
      way_shade = errands.Leave,
      bag = function() bag.Toggle(hero.Use) end,
      chat = function()
        chat.Toggle(function(text) server.Send(messages.Say, 's240', text) end)
      end,
    }
    server.Send(messages.Enter)
  end

  if scene == place.name then
    arrive()
  else
    notice.Show('On the way ...', nil, true)
    place.Enter(scene, arrive, function(part, text)
      if isArriving then -- else the curtain would hide the login
        notice.Show(text, part, true)
      end
    end)
  end
end

hero.onTarget = hud.ShowTarget
hero.onTrouble, hero.onSkill = hud.Say, hud.ShowRest

return play
