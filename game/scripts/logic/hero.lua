-- What the player does with the hero: walk, talk, fight, ride.
local crowd = require 'world.crowd'
local effects = require 'world.effects'
local messages = require 'logic.messages'
local people = require 'data.people'
local place = require 'world.place'
local server = require 'logic.server'

local hero = {
  target = nil, -- whoever was clicked last
  onTarget = function(actor) end,
  onTalk = function(actor, text) end,
}

local running, riding = 5, 8 -- metres a second, as the server has it
local reach = 2.2
local strikePause, skillPause = 0.8, 2.6
local chasePause = 0.4

local nextStrike, nextChase, strikes, usesSkill = 0, 0, false, false
local ring
local friend, foe = Colour.New(1, 0.9, 0.4, 1), Colour.New(1, 0.25, 0.15, 1)

-- The server lets the hero walk too, and tells all others. False when there is no way.
function hero.WalkTo(position)
  local me = crowd.hero
  local way = place.FindWay(me.position, position)
  if not way then
    return false
  end
  me:Walk(way, me.isRiding and riding or running)
  local corners = {}
  for _, corner in ipairs(way) do
    corners[#corners + 1] = corner.x
    corners[#corners + 1] = corner.z
  end
  server.Send(messages.Walk, 'C' .. ('f'):rep(#corners), #way, unpack(corners))
  return true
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

function hero.Click(point)
  local me = crowd.hero
  if not me or not me:IsAlive() then
    return
  end
  local actor = crowd.Find(point)
  if actor and actor:IsAlive() then
    hero.Choose(actor)
    return
  end
  hero.Choose(nil)
  local touches = SceneTouchLayer.Instance()
  local spot = Vector3.New(point.x, point.y, 0)
  local ground = touches:RaycastGround(spot)
  if touches:IsGroundHit() and not hero.WalkTo(ground) then
    -- Something stands there: go as near as one can.
    hero.WalkTo(touches:FindWalkablePointToward(me.position, spot))
  end
end

-- The button of the panel: strikes whoever is near when nobody is chosen.
function hero.Attack(withSkill)
  local me = crowd.hero
  if not me or not me:IsAlive() then
    return
  end
  if not hero.target then
    local nearest, least = nil, 25
    for _, actor in pairs(crowd.actors) do
      local distance = Vector3.Distance(actor.position, me.position)
      if actor.isMonster and actor:IsAlive() and distance < least then
        nearest, least = actor, distance
      end
    end
    hero.Choose(nearest)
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
    local greeting = (people[actor.model] or {}).greeting
    if greeting then
      actor:Act('wave')
      hero.onTalk(actor, greeting)
    end
  elseif now >= nextStrike then
    nextStrike = now + (usesSkill and skillPause or strikePause)
    server.Send(messages.Strike, 'IC', actor.number, usesSkill and 1 or 0)
    usesSkill = false
  end
end

function hero.Update()
  local me, actor = crowd.hero, hero.target
  if not me or not actor then
    return
  end
  if crowd.actors[actor.number] ~= actor or not actor:IsAlive() then
    hero.Choose(nil)
    return
  end
  if not strikes or not me:IsAlive() then
    return
  end

  local now = Engine.Time.Time
  if Vector3.Distance(me.position, actor.position) > reach then
    if now >= nextChase then
      nextChase = now + chasePause
      hero.WalkTo(actor.position)
    end
  else
    if me:IsWalking() then
      hero.WalkTo(me.position)
    end
    meet(me, actor, now)
  end
end

return hero
