-- What happens around the hero, as the server tells it.
local bag = require 'ui.bag'
local chat = require 'ui.chat'
local crowd = require 'world.crowd'
local effects = require 'world.effects'
local hero = require 'logic.hero'
local hud = require 'ui.hud'
local messages = require 'logic.messages'
local notice = require 'ui.notice'
local numbers = require 'ui.numbers'
local overhead = require 'ui.overhead'
local server = require 'logic.server'
local sky = require 'world.sky'

local events = { ownNumber = nil } -- which of all actors is the player's

local monsterKind = 3
local isDown = false -- the hero, until he stands up again
local wound = Vector3.New(0, 1.9, 0) -- where numbers begin
local earshot = 20 -- metres

server.on[messages.Appear] = function()
  local number, kind, model, name, x, z, health, fullHealth, isRiding = server.Read('ICs16s32ffHHC')
  local isOwn = number == events.ownNumber
  local actor = crowd.Add({
    number = number, kind = isOwn and 0 or kind, model = model, name = name, x = x, z = z,
    health = health, fullHealth = fullHealth, isRiding = isRiding == 1, isMonster = kind == monsterKind,
  }, isOwn)
  if isOwn then
    hud.ShowHero(actor)
    bag.SetHero(actor)
    if isDown then
      isDown = false
      notice.Hide()
      effects.Sound('rise')
    end
  end
end

server.on[messages.Vanish] = function()
  crowd.Remove((server.Read('I')))
end

server.on[messages.Walk] = function()
  local number, speed, count = server.Read('IfC')
  local corners = { server.Read(('f'):rep(2 * count)) }
  local actor, way = crowd.actors[number], {}
  for i = 1, #corners, 2 do
    way[#way + 1] = Vector3.New(corners[i], 0, corners[i + 1])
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

-- What somebody does is heard near the hero.
local function sound(name, actor)
  if crowd.hero and Vector3.Distance(crowd.hero.position, actor.position) < earshot then
    effects.Sound(name)
  end
end

server.on[messages.Strike] = function()
  local striker, victim, isSkill, damage, health = server.Read('IICHH')
  striker, victim = crowd.actors[striker], crowd.actors[victim]
  if not striker or not victim then
    return
  end
  victim.health = health
  if striker ~= crowd.hero then
    striker:Walk {} -- he has arrived, if on a slow machine: else his blow would hardly be seen
  end
  striker:Face(victim.position)
  striker:Act(isSkill == 1 and striker.model == 'hero' and 'skill' or 'attack')
  sound(isSkill == 1 and 'skill' or 'swing', striker)
  effects.Play('hit', victim.position + Vector3.New(0, 0.8, 0))
  if victim == crowd.hero or striker == crowd.hero then
    numbers.Show(damage, victim == crowd.hero and 't' or 'g', victim.position + wound)
  end
  showHealth(victim)
  if victim:IsAlive() then
    sound('hit', victim)
    victim:Flinch()
  else
    sound('fall', victim)
    victim:Die()
    if victim == crowd.hero then
      hero.Choose(nil)
      notice.Show('You have fallen. Rest a moment ...')
      isDown = true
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
    sound('drink', actor)
    numbers.Show(health - actor.health, 'h', actor.position + wound)
  end
  actor.health = health
  showHealth(actor)
end

server.on[messages.Say] = function()
  local number, name, text = server.Read('Is32s240')
  name, text = name:gsub('%c', ' '), text:gsub('%c', ' ') -- nobody fills the picture with empty lines
  chat.Add(name, text)
  if not overhead.Say(number, text) and not chat.IsOpen() then
    hud.Say(name .. ': ' .. text)
  end
end

server.on[messages.Ride] = function()
  local number, isRiding = server.Read('IC')
  local actor = crowd.actors[number]
  if actor then
    actor:Ride(isRiding == 1)
    effects.Play('dust', actor.position)
    sound('mount', actor)
  end
end

server.on[messages.Clock] = function()
  sky.SetTime((server.Read('f')))
end

return events
