-- Everyone in the scene. The server names them all; those around the hero get a body.
local Actor = require 'world.actor'

local crowd = { actors = {}, hero = nil }

-- The hero watches; all others are what can be seen.
local watcher, seen = 1, 2
local appearAt, vanishAt = 45, 50 -- metres

local around = AoiManager.Instance()

function crowd.Start()
  around:SetEnabled(true)
  around:SetTypeRadius(seen, appearAt, vanishAt)
  around:SetEnterLuaCallback(seen, function(_, number) crowd.actors[number]:Show() end)
  around:SetLeaveLuaCallback(seen, function(_, number) crowd.actors[number]:Hide() end)
end

function crowd.Add(fields, isHero)
  crowd.Remove(fields.number)
  local actor = Actor.New(fields)
  crowd.actors[actor.number] = actor
  actor.type = isHero and watcher or seen
  actor.key = around:AddObject(isHero, actor.type, actor.number, Vector2.New(actor.x, actor.z))
  if isHero then
    crowd.hero = actor
    actor:Show()
  end
  return actor
end

function crowd.Remove(number)
  local actor = crowd.actors[number]
  if not actor then
    return
  end
  actor:Hide()
  around:RemoveObject(actor.type, number)
  crowd.actors[number] = nil
  if actor == crowd.hero then
    crowd.hero = nil
  end
end

function crowd.Clear()
  for number in pairs(crowd.actors) do
    crowd.Remove(number)
  end
end

-- nil while the hero is away or lies on the ground.
function crowd.GetLivingHero()
  return crowd.hero and crowd.hero:IsAlive() and crowd.hero or nil
end

-- Ends all bodies, whoever made them.
function crowd.Forget()
  around:Clear()
  local bodies = EntityManager.Instance():GetEntities()
  local keys = bodies:Keys()
  for i = 0, keys.Length - 1 do
    bodies:Get(keys:Get(i)):Release()
  end
end

-- Whom one sees at a point of the screen, the hero left out.
function crowd.Find(point)
  local numbers, count = EntityManager.Instance():PickEntities(Vector3.New(point.x, point.y, 0), {})
  for i = 0, count - 1 do
    local actor = crowd.actors[numbers:Get(i)]
    if actor and actor ~= crowd.hero then
      return actor
    end
  end
end

-- The camera looks from the south and from above: over monsters sooner than over people.
local function covers(actor, hero)
  local before, aside = hero.position.z - actor.position.z, math.abs(hero.position.x - actor.position.x)
  return actor ~= hero and actor:IsAlive() and aside < 0.7 and before > 0.4 and before < (actor.isMonster and 1.9 or 3)
end

function crowd.Update(seconds)
  for _, actor in pairs(crowd.actors) do
    actor:Update(seconds)
    actor:ThinOut(crowd.hero ~= nil and covers(actor, crowd.hero))
    if actor.hasMoved then
      actor.hasMoved = false
      around:UpdatePosition(actor.key, Vector2.New(actor.position.x, actor.position.z))
    end
  end
end

return crowd
