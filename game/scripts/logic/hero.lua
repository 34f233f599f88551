-- What the player does with the hero: choose somebody, talk, fight, ride.
local crowd = require 'world.crowd'
local effects = require 'world.effects'
local messages = require 'logic.messages'
local place = require 'world.place'
local server = require 'logic.server'
local walking = require 'logic.walking'

local hero = {
  target = nil, -- whoever was chosen last
  errand = nil, -- what the hero goes to do, until the player wants something else
  onTarget = function(actor) end,
  onTrouble = function(text) end, -- hears why something cannot be done
  onSkill = function(seconds) end, -- hears how long the skill rests
}

local reach, armLength, shoulder = 2.2, 1.7, 0.8 -- metres
local sides = { 0, 50, -50, 100, -100, 150, -150 } -- degrees around a monster
local sight, forgetAt = 25, 20
local strikePause, skillRest, chasePause = 0.8, 5, 0.4 -- seconds
local friend, foe = Colour.New(1, 0.9, 0.4, 1), Colour.New(1, 0.25, 0.15, 1)

local isBusy, usesSkill = false, false -- with the target
local stepsAside = false -- makes room for another hero
local nextStrike, nextSkill, nextChase = 0, 0, 0
local isMarked = false -- the target

local ring = { size = 0.9, brightness = 1.3, from = Vector3.New(0, 1.5, 0), reach = 3 }
local allButGround = -1 - 2 ^ GameDefines.LayerGround

-- The hero turns to somebody, or to nobody.
function hero.Choose(actor)
  if isMarked and hero.target.body then
    hero.target.body:HideGroundProjector()
    hero.target.body:DisableHighlight()
  end
  hero.target, isBusy, isMarked = actor, actor ~= nil, false
  hero.onTarget(actor)
end

-- Behind a gate somebody may be chosen before he can be seen.
local function mark(actor)
  isMarked = true
  actor.body:ShowGroundProjector(ring.size, ring.brightness, ring.reach, allButGround, friend, 1, ring.from)
  actor.body:SetHighlightColor(actor.isMonster and foe or friend)
end

-- Leaves the chosen one alone, and whatever the hero was about to do.
function hero.Pause()
  isBusy, hero.errand = false, nil
end

function hero.Click(point)
  if not crowd.GetLivingHero() then
    return
  end
  local actor = crowd.Find(point)
  hero.Pause()
  if actor and actor:IsAlive() then
    hero.Choose(actor)
    effects.Sound('click')
    return
  end
  local goal = walking.ToSeen(point)
  effects.Play('goal', place.Ground(goal.x, goal.z))
end

-- Goes to a place of the scene, or to the villager who stands there.
function hero.Visit(position, errand)
  if not crowd.GetLivingHero() then
    return
  end
  hero.Choose(nil)
  hero.errand = errand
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
  hero.errand = nil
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

function hero.Use(item)
  local me = crowd.GetLivingHero()
  if me and me.health == me.fullHealth then
    hero.onTrouble('You are not hurt')
  elseif me then
    server.Send(messages.Use, 's16', item)
  end
end

-- Whoever mounts in a fight has had enough: the next blow would bring him down again.
function hero.Ride()
  local me = crowd.GetLivingHero()
  if not me then
    return
  end
  if hero.target and hero.target.isMonster and Vector3.Distance(me.position, hero.target.position) <= reach then
    hero.Pause()
  end
  server.Send(messages.Ride, 'C', me.isRiding and 0 or 1)
end

local function talk(me, villager)
  hero.Pause()
  villager:Walk {} -- else he would hardly lift his arm
  villager:Face(me.position)
  if villager.pose ~= 'wave' then -- else the arm would come down and go up again
    villager:Act('wave')
  end
  server.Send(messages.Talk, 'I', villager.number)
end

-- Heroes who fight the same monster stand around it: of two in one place the one who came later looks for another.
local function isTaken(me, position)
  for _, other in pairs(crowd.actors) do
    if other ~= me and not other.isMonster and other.fullHealth > 0 and other:IsAlive() and other.number < me.number
      and Vector3.Distance(other.position, position) < shoulder then
      return true
    end
  end
  return false
end

-- A place beside the monster, as near to the hero as possible.
local function findSide(me, monster)
  local way = me.position - monster.position
  local angle = math.atan2(way.x, way.z)
  for _, bend in ipairs(sides) do
    local turned = angle + math.rad(bend)
    local side = monster.position + Vector3.New(math.sin(turned), 0, math.cos(turned)) * armLength
    if not isTaken(me, side) then
      return side
    end
  end
  return monster.position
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
  if not isMarked and actor.isReady then
    mark(actor)
  end
  local distance, now = Vector3.Distance(me.position, actor.position), Engine.Time.Time
  if crowd.actors[actor.number] ~= actor or not actor:IsAlive() or distance > forgetAt and not isBusy then
    hero.Choose(nil)
  elseif isBusy and distance > reach then
    stepsAside = false
    if now >= nextChase then
      nextChase = now + chasePause
      walking.To(actor.isMonster and findSide(me, actor) or actor.position)
    end
  elseif isBusy and actor.isMonster and now >= nextChase and isTaken(me, me.position) then
    nextChase, stepsAside = now + chasePause, true
    walking.To(findSide(me, actor))
  elseif isBusy and not (stepsAside and me:IsWalking()) then
    walking.Stop()
    me:Face(actor.position)
    if not actor.isMonster then
      if isMarked then
        talk(me, actor)
      end
    elseif now >= nextStrike then
      strike(actor, now)
    end
  end
end

return hero
