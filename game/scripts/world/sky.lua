-- Evening comes and goes, at the same time for everybody: the server says how late it is.
local effects = require 'world.effects'

local sky = {}

local day = 600 -- seconds
local evening = { from = 260, to = 420 }
local change = 25 -- seconds that it takes to become dark
local lampHeight = Vector3.New(0, 2.25, 0)

local time, darkness = 0, 0
local lights -- of the lamps, while they burn

function sky.SetTime(seconds)
  time = seconds
end

-- 0 outside of the hours, 1 within.
local function during(hours)
  local now = time % day
  return math.max(0, math.min(1, math.min(now - hours.from, hours.to - now) / change))
end

local function lightLamps()
  lights = {}
  local lamps = Engine.SceneObject.Find('lamp').Transform -- they all lie below one object of that name
  for i = 0, lamps.ChildCount - 1 do
    lights[i + 1] = effects.Begin('lamplight', lamps:GetChild(i).Position + lampHeight)
  end
end

local function darkenLamps()
  for _, light in ipairs(lights or {}) do
    light:Release()
  end
  lights = nil
end

-- To be called before the scene changes: the camera of the next one sees all colours.
function sky.Forget()
  darkenLamps()
  darkness = 0
end

function sky.Update(seconds)
  time = time + seconds
  local now = during(evening)
  if now ~= darkness then
    darkness = now
    ScreenEffectManager.SetLut(now > 0, 'moods', 'evening', now)
  end
  if now > 0.5 and not lights then
    lightLamps()
  elseif now < 0.5 and lights then
    darkenLamps()
  end
end

return sky
