-- The course of the game: log in, enter the scene that the server names, play there, enter the next one.
local bag = require 'ui.bag'
local chat = require 'ui.chat'
local crowd = require 'world.crowd'
local effects = require 'world.effects'
local hero = require 'logic.hero'
local hud = require 'ui.hud'
local login = require 'ui.login'
local messages = require 'logic.messages'
local notice = require 'ui.notice'
local numbers = require 'ui.numbers'
local overhead = require 'ui.overhead'
local place = require 'world.place'
local server = require 'logic.server'
local sky = require 'world.sky'
local steering = require 'logic.steering'
local view = require 'world.view'

local play = {}

local firstScene = 'village'
local monsterKind = 3

local ownNumber
local task -- what to do next: { text, goal }

local wound = Vector3.New(0, 1.3, 0) -- where numbers begin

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
    UILoadPanel.Instance:Release()
    login.Open(lastName(), logIn)
  end)
end

function play.Update(seconds)
  server.Update(seconds)
  if place.isChanging then
    place.Update(seconds)
    return
  end
  sky.Update(seconds)
  steering.Update(seconds, not chat.IsWriting())
  crowd.Update(seconds)
  hero.Update()
  if not bag.IsOpen() and not chat.IsOpen() then -- else the wheel scrolls them
    view.ComeNearer(Engine.Input.ScrollDelta.y)
  end
  if crowd.hero then
    view.Follow(crowd.hero.position, seconds)
    hud.PointFrom(crowd.hero.position)
  end
  overhead.Update(crowd.actors, crowd.hero)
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
  if state == 'refused' and ownNumber then
    notice.Hide()
    login.Open(lastName(), logIn, 'This name plays elsewhere now')
  elseif state == 'refused' then
    login.Say('Another name, please')
  elseif state == 'lost' then
    login.Say('The server does not answer')
    if ownNumber then
      notice.Show('Connection lost. Trying again ...')
    end
  end
end

-- The server has put the hero somewhere. It names everybody there once the scene stands.
server.on[messages.Enter] = function()
  local number, scene = server.Read('Is16ff')
  ownNumber = number
  hero.Choose(nil)
  crowd.Clear()
  overhead.Clear()
  view.Forget()
  sky.Forget()
  login.Close()

  local function arrive()
    notice.Hide()
    overhead.Open()
    hud.Open {
      attack = function() hero.Attack(false) end,
      skill = function() hero.Attack(true) end,
      ride = hero.Ride,
      task_shade = function()
        if task and task.goal then
          hero.Visit(task.goal)
        end
      end,
      bag = function() bag.Toggle(crowd.hero, function(item) server.Send(messages.Use, 's16', item) end) end,
      chat = function()
        chat.Toggle(function(text) server.Send(messages.Say, 's240', text) end)
      end,
    }
    server.Send(messages.Enter)
  end

  if scene == place.name then
    arrive()
  else
    notice.Show('On the way ...')
    place.Enter(scene, arrive, function(part, text) notice.Show(text, part) end)
  end
end

server.on[messages.Appear] = function()
  local number, kind, model, name, x, z, health, fullHealth, isRiding = server.Read('ICs16s32ffHHC')
  local isOwn = number == ownNumber
  local actor = crowd.Add({
    number = number, kind = isOwn and 0 or kind, model = model, name = name, x = x, z = z,
    health = health, fullHealth = fullHealth, isRiding = isRiding == 1, isMonster = kind == monsterKind,
  }, isOwn)
  if isOwn then
    notice.Hide()
    hud.ShowHero(actor)
  end
end

server.on[messages.Vanish] = function()
  crowd.Remove((server.Read('I')))
end

server.on[messages.Walk] = function()
  local number, speed, count = server.Read('IfC')
  local numbers = { server.Read(('f'):rep(2 * count)) }
  local actor, way = crowd.actors[number], {}
  for i = 1, #numbers, 2 do
    way[#way + 1] = Vector3.New(numbers[i], 0, numbers[i + 1])
  end
  if actor then
    actor:Walk(way, speed)
  end
end

local function showHealth(actor)
  if actor == crowd.hero then
    hud.ShowHero(actor)
  elseif actor == hero.target then
    hud.ShowTarget(actor)
  end
end

server.on[messages.Strike] = function()
  local striker, victim, isSkill, damage, health = server.Read('IICHH')
  striker, victim = crowd.actors[striker], crowd.actors[victim]
  if not striker or not victim then
    return
  end
  victim.health = health
  striker:Face(victim.position)
  striker:Act(isSkill == 1 and striker.model == 'hero' and 'skill' or 'attack')
  effects.Sound(isSkill == 1 and 'skill' or 'swing')
  effects.Play('hit', victim.position + Vector3.New(0, 0.8, 0))
  if victim == crowd.hero or striker == crowd.hero then
    numbers.Show(damage, victim == crowd.hero and 't' or 'g', victim.position + wound)
  end
  showHealth(victim)
  if victim:IsAlive() then
    effects.Sound('hit')
    victim:Flinch()
  else
    effects.Sound('fall')
    victim:Die()
    if victim == crowd.hero then
      hero.Choose(nil)
      notice.Show('You have fallen. Rest a moment ...')
    end
  end
end

server.on[messages.Recover] = function()
  local number, health, isByPotion = server.Read('IHC')
  local actor = crowd.actors[number]
  if not actor then
    return
  end
  if isByPotion == 1 then
    effects.Play('heal', actor.position)
    numbers.Show(health - actor.health, 'h', actor.position + wound)
  end
  actor.health = health
  showHealth(actor)
end

server.on[messages.Say] = function()
  local number, name, text = server.Read('Is32s240')
  chat.Add(name, text)
  if crowd.actors[number] then
    overhead.Say(crowd.actors[number], text)
  end
end

server.on[messages.Task] = function()
  local title, done, count, hasGoal, x, z = server.Read('s96CCCff')
  local text = count > 1 and ('%s %d/%d'):format(title, done, count) or title
  print('To do: ' .. text)
  task = text ~= '' and { text = text, goal = hasGoal == 1 and place.Ground(x, z) or nil } or nil
  hud.ShowTask(task)
end

server.on[messages.Clock] = function()
  sky.SetTime((server.Read('f')))
end

server.on[messages.Sign] = function()
  local text, x, z = server.Read('s48ff')
  overhead.AddSign(text, place.Ground(x, z))
end

server.on[messages.Ride] = function()
  local number, isRiding = server.Read('IC')
  local actor = crowd.actors[number]
  if actor then
    actor:Ride(isRiding == 1)
    effects.Play('dust', actor.position)
  end
end

local owned -- how many of each item; nil before the server has told

server.on[messages.Bag] = function()
  local count = server.Read('C')
  local content, counts = {}, {}
  for i = 1, count do
    local name, number = server.Read('s16H')
    content[i], counts[name] = { name = name, count = number }, number
    local gain = owned and number - (owned[name] or 0) or 0
    if gain > 0 then
      hud.ShowGain(name, gain)
      effects.Sound('coin')
    end
  end
  owned = counts
  bag.SetContent(content)
end

hero.onTarget = hud.ShowTarget
hero.onTrouble, hero.onSkill = hud.Say, hud.ShowRest

return play
