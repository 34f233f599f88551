-- What the player does with the hero: walk, talk, fight, ride.
local crowd = require 'world.crowd'
local effects = require 'world.effects'
local messages = require 'logic.messages'
local place = require 'world.place'
local server = require 'logic.server'

local hero = {
  target = nil, -- whoever was clicked last
  onTarget = function(actor) end,
  onTrouble = function(text) end, -- hears why something cannot be done
  onSkill = function(seconds) end, -- hears how long the skill rests
}

local running, riding = 5, 8 -- metres a second, as the server has it
local reach = 2.2
local strikePause, skillRest = 0.8, 5
local chasePause = 0.4
local forgetAt = 20

local nextStrike, nextSkill, nextChase, strikes, usesSkill = 0, 0, 0, false, false
local footstep, hoofbeat = 1.5, 2.4 -- metres
local lastPlace, walked = nil, 0
local ring
local friend, foe = Colour.New(1, 0.9, 0.4, 1), Colour.New(1, 0.25, 0.15, 1)

-- The server lets the hero walk too, and tells all others.
local function follow(way)
  local me = crowd.hero
  me:Walk(way, me.isRiding and riding or running)
  local corners = {}
  for _, corner in ipairs(way) do
    corners[#corners + 1] = corner.x
    corners[#corners + 1] = corner.z
  end
  server.Send(messages.Walk, 'C' .. ('f'):rep(#corners), #way, unpack(corners))
end

-- As near to the place as one can get. False when that is nowhere.
function hero.WalkTo(position)
  local way = place.FindWay(crowd.hero.position, position)
  if way then
    follow(way)
  end
  return way ~= nil
end

-- Straight on. False when something stands there.
function hero.Step(direction, length)
  local me = crowd.hero
  local goal = place.FindEnd(me.position, direction, length)
  if not me:IsAlive() or Vector3.Distance(goal, me.position) < 0.3 then
    return false
  end
  strikes = false
  follow { goal }
  return true
end

function hero.Stop()
  if crowd.hero and crowd.hero:IsWalking() then
    follow {}
  end
end

function hero.Choose(actor)
  if ring and hero.target.body then
    hero.target.body:RemoveStaticEffect(ring)
    hero.target.body:DisableHighlight()
  end
  hero.target, strikes, ring = actor, actor ~= nil, nil
  if actor and actor.isReady then
    ring = effects.Attach('select', actor.body)
    actor.body:SetHighlightColor(actor.isMonster and foe or friend)
  end
  hero.onTarget(actor)
end

-- Walks to what is seen at a point of the screen, and says where that is.
function hero.GoTo(point)
  local me = crowd.hero
  if not me or not me:IsAlive() then
    return
  end
  strikes = false
  local touches = SceneTouchLayer.Instance()
  local spot = Vector3.New(point.x, point.y, 0)
  local goal = touches:RaycastGround(spot)
  if not touches:IsGroundHit() or not hero.WalkTo(goal) then
    hero.WalkTo(touches:FindWalkablePointToward(me.position, spot)) -- the sky, or far hills
  end
  return me.way[#me.way] or me.position
end

function hero.Click(point)
  local me = crowd.hero
  if not me or not me:IsAlive() then
    return
  end
  local actor = crowd.Find(point)
  if actor and actor:IsAlive() then
    hero.Choose(actor)
    effects.Sound('click')
    return
  end
  local goal = hero.GoTo(point)
  effects.Play('goal', place.Ground(goal.x, goal.z))
end

-- Goes to a place of the scene, or to the villager who stands there.
function hero.Visit(position)
  if not crowd.hero or not crowd.hero:IsAlive() then
    return
  end
  hero.Choose(nil)
  for _, actor in pairs(crowd.actors) do
    if actor.fullHealth == 0 and Vector3.Distance(actor.position, position) < 1 then
      hero.Choose(actor)
    end
  end
  if not hero.target then
    hero.WalkTo(position)
    effects.Play('goal', crowd.hero.position)
  end
end

-- The button of the panel: strikes whoever is near when no monster is chosen.
function hero.Attack(withSkill)
  local me = crowd.hero
  if not me or not me:IsAlive() then
    return
  end
  if not hero.target or not hero.target.isMonster then
    local nearest, least = nil, 25
    for _, actor in pairs(crowd.actors) do
      local distance = Vector3.Distance(actor.position, me.position)
      if actor.isMonster and actor:IsAlive() and distance < least then
        nearest, least = actor, distance
      end
    end
    hero.Choose(nearest)
  end
  if not hero.target then
    hero.onTrouble('Nobody to fight here')
  elseif withSkill and Engine.Time.Time < nextSkill then
    hero.onTrouble('Your arm must rest for this')
    withSkill = false
  end
  strikes, usesSkill = hero.target ~= nil, withSkill
end

function hero.Ride()
  local me = crowd.hero
  if me and me:IsAlive() then
    server.Send(messages.Ride, 'C', me.isRiding and 0 or 1)
  end
end

local function meet(me, actor, now)
  me:Face(actor.position)
  if not actor.isMonster then
    strikes = false
    actor:Face(me.position)
    actor:Act('wave')
    server.Send(messages.Talk, 'I', actor.number)
  elseif now >= nextStrike then
    nextStrike = now + strikePause
    server.Send(messages.Strike, 'IC', actor.number, usesSkill and 1 or 0)
    if usesSkill then
      nextSkill = now + skillRest
      hero.onSkill(skillRest)
    end
    usesSkill = false
  end
end

local function soundSteps(me)
  local length = Vector3.Distance(me.position, lastPlace or me.position)
  lastPlace, walked = me.position, walked + length
  if walked > (me.isRiding and hoofbeat or footstep) then
    walked = 0
    effects.Sound('step')
  end
end

function hero.Update()
  local me, actor = crowd.hero, hero.target
  if me then
    soundSteps(me)
  end
  if not me or not actor then
    return
  end
  local distance = Vector3.Distance(me.position, actor.position)
  if crowd.actors[actor.number] ~= actor or not actor:IsAlive() or distance > forgetAt and not strikes then
    hero.Choose(nil)
    return
  end
  if not strikes or not me:IsAlive() then
    return
  end

  local now = Engine.Time.Time
  if distance > reach then
    if now >= nextChase then
      nextChase = now + chasePause
      hero.WalkTo(actor.position)
    end
  else
    if me:IsWalking() then
      hero.Stop()
    end
    meet(me, actor, now)
  end
end

return hero
