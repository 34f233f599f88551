-- What the player does with the hero: choose somebody, talk, fight, ride.
local crowd = require 'world.crowd'
local effects = require 'world.effects'
local messages = require 'logic.messages'
local place = require 'world.place'
local server = require 'logic.server'
local walking = require 'logic.walking'

local hero = {
  target = nil, -- whoever was chosen last
  onTarget = function(actor) end,
  onTrouble = function(text) end, -- hears why something cannot be done
  onSkill = function(seconds) end, -- hears how long the skill rests
}

local reach = 2.2 -- metres
local sight, forgetAt = 25, 20
local strikePause, skillRest, chasePause = 0.8, 5, 0.4 -- seconds
local friend, foe = Colour.New(1, 0.9, 0.4, 1), Colour.New(1, 0.25, 0.15, 1)

local isBusy, usesSkill = false, false -- with the target
local nextStrike, nextSkill, nextChase = 0, 0, 0
local ring

-- The hero turns to somebody, or to nobody.
function hero.Choose(actor)
  if ring and hero.target.body then
    hero.target.body:RemoveStaticEffect(ring)
    hero.target.body:DisableHighlight()
  end
  hero.target, isBusy, ring = actor, actor ~= nil, nil
  if actor and actor.isReady then
    ring = effects.Attach('select', actor.body)
    actor.body:SetHighlightColor(actor.isMonster and foe or friend)
  end
  hero.onTarget(actor)
end

-- Leaves the chosen one alone.
function hero.Pause()
  isBusy = false
end

function hero.Click(point)
  if not crowd.GetLivingHero() then
    return
  end
  local actor = crowd.Find(point)
  if actor and actor:IsAlive() then
    hero.Choose(actor)
    effects.Sound('click')
    return
  end
  hero.Pause()
  local goal = walking.ToSeen(point)
  effects.Play('goal', place.Ground(goal.x, goal.z))
end

-- Goes to a place of the scene, or to the villager who stands there.
function hero.Visit(position)
  if not crowd.GetLivingHero() then
    return
  end
  hero.Choose(nil)
  for _, actor in pairs(crowd.actors) do
    if actor.fullHealth == 0 and Vector3.Distance(actor.position, position) < 1 then
      hero.Choose(actor)
      return
    end
  end
  walking.To(position)
end

local function findMonster(from)
  local nearest, least = nil, sight
  for _, actor in pairs(crowd.actors) do
    local distance = Vector3.Distance(actor.position, from)
    if actor.isMonster and actor:IsAlive() and distance < least then
      nearest, least = actor, distance
    end
  end
  return nearest
end

-- The button of the panel: strikes whoever is near when no monster is chosen.
function hero.Attack(withSkill)
  local me = crowd.GetLivingHero()
  if not me then
    return
  end
  if not hero.target or not hero.target.isMonster then
    hero.Choose(findMonster(me.position))
  end
  if not hero.target then
    hero.onTrouble('Nobody to fight here')
  elseif withSkill and Engine.Time.Time < nextSkill then
    hero.onTrouble('Your arm must rest for this')
    withSkill = false
  end
  isBusy, usesSkill = hero.target ~= nil, withSkill
end

function hero.Ride()
  local me = crowd.GetLivingHero()
  if me then
    server.Send(messages.Ride, 'C', me.isRiding and 0 or 1)
  end
end

local function talk(me, villager)
  isBusy = false
  villager:Face(me.position)
  villager:Act('wave')
  server.Send(messages.Talk, 'I', villager.number)
end

local function strike(monster, now)
  nextStrike = now + strikePause
  server.Send(messages.Strike, 'IC', monster.number, usesSkill and 1 or 0)
  if usesSkill then
    nextSkill, usesSkill = now + skillRest, false
    hero.onSkill(skillRest)
  end
end

function hero.Update()
  local me, actor = crowd.GetLivingHero(), hero.target
  if not me or not actor then
    return
  end
  local distance, now = Vector3.Distance(me.position, actor.position), Engine.Time.Time
  if crowd.actors[actor.number] ~= actor or not actor:IsAlive() or distance > forgetAt and not isBusy then
    hero.Choose(nil)
  elseif isBusy and distance > reach then
    if now >= nextChase then
      nextChase = now + chasePause
      walking.To(actor.position)
    end
  elseif isBusy then
    walking.Stop()
    me:Face(actor.position)
    if not actor.isMonster then
      talk(me, actor)
    elseif now >= nextStrike then
      strike(actor, now)
    end
  end
end

return hero
