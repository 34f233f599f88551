-- How the hero gets about. The server lets him walk the same ways, and tells all others.
local crowd = require 'world.crowd'
local effects = require 'world.effects'
local messages = require 'logic.messages'
local place = require 'world.place'
local server = require 'logic.server'

local walking = {}

local running, riding = 5, 8 -- metres a second, as the server has it
local footstep, hoofbeat = 1.5, 2.4 -- metres

local lastPlace, walked = nil, 0

local function follow(way)
  crowd.hero:Walk(way)
  local corners = {}
  for _, corner in ipairs(way) do
    corners[#corners + 1] = corner.x
    corners[#corners + 1] = corner.z
  end
  server.Send(messages.Walk, 'C' .. ('f'):rep(#corners), #way, unpack(corners))
end

-- As near to the place as one can get. False when that is nowhere.
function walking.To(position)
  local way = place.FindWay(crowd.hero.position, position)
  if way then
    follow(way)
  end
  return way ~= nil
end

-- To what is seen at a point of the screen. The result is where the way ends.
function walking.ToSeen(point)
  local hero, touches = crowd.hero, SceneTouchLayer.Instance()
  local spot = Vector3.New(point.x, point.y, 0)
  local goal = touches:RaycastGround(spot)
  if not touches:IsGroundHit() or not walking.To(goal) then
    walking.To(touches:FindWalkablePointToward(hero.position, spot)) -- the sky, or far hills
  end
  return hero.way[#hero.way] or hero.position
end

-- Straight on, or along what stands there: of several directions the one in which the hero comes farthest that way.
function walking.Towards(x, z, length)
  local from, straight = crowd.hero.position, math.atan2(x, z)
  local farthest, best = 0, nil
  for bend = -70, 70, 10 do
    local angle = straight + math.rad(bend)
    local goal = place.FindEnd(from, Vector3.New(math.sin(angle), 0, math.cos(angle)), length)
    local gain = (goal.x - from.x) * x + (goal.z - from.z) * z
    if gain > farthest then
      farthest, best = gain, goal
    end
  end
  if best then
    follow { best }
  end
end

-- The server, which hears of it later, lets him come as far: else he would stand behind there, and his blows miss.
function walking.Stop()
  if crowd.hero:IsWalking() then
    follow { crowd.hero.position }
    crowd.hero:Walk {}
  end
end

-- Sets the pace, for the stag may come on the way, and lets one hear the steps.
function walking.Update()
  local hero = crowd.hero
  hero.speed = hero.isRiding and riding or running
  walked = walked + Vector3.Distance(hero.position, lastPlace or hero.position)
  lastPlace = hero.position
  if walked > (hero.isRiding and hoofbeat or footstep) then
    walked = 0
    effects.Sound('step')
  end
end

return walking
