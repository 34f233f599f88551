-- Evening, rain and wind come and go, at the same time for everybody: the server says how late it is.
local effects = require 'world.effects'
local light = require 'world.light'

local sky = { isKnown = false } -- the server tells everybody who arrives how late it is

local day = 600 -- seconds
local evening, rain = { from = 260, to = 420 }, { from = 100, to = 190 }
local change = 25 -- seconds that it takes to become dark
local nearer = 0.45 -- metres from there to the camera, or half of the light would lie behind the lamp
local wetness = 0.2 -- of a scene that is entered in the rain
local breeze, storm = Vector4.New(0.4, 0.05, 0.35, 0.05), Vector4.New(1.6, 0.2, 1.3, 0.25)

local late = 0 -- how much later it is in the world than on this machine's clock
local lights -- of the lamps, while they burn: { flame, effect }
local isRaining

function sky.SetTime(seconds)
  late, sky.isKnown = seconds - Engine.Time.UnscaledTime, true
end

-- 0 outside of the hours, growing to 1 within.
local function during(hours)
  local now = (Engine.Time.UnscaledTime + late) % day
  return math.max(0, math.min(1, math.min(now - hours.from, hours.to - now) / change))
end

local function lightLamps()
  lights = {}
  for i, flame in ipairs(light.Flames()) do
    lights[i] = { flame = flame.Position, effect = effects.Begin('lamplight', flame.Position) }
  end
end

local function turnLights()
  for _, lamp in ipairs(lights) do
    local toEye = Engine.Camera.Main.Transform.Position - lamp.flame
    lamp.effect:SetLocalPosition(lamp.flame + toEye:Normalized() * nearer)
  end
end

local function darkenLamps()
  for _, lamp in ipairs(lights or {}) do
    lamp.effect:Release()
  end
  lights = nil
end

local function changeWeather(rains)
  isRaining = rains
  ClientUtil.SetWetWeather(rains) -- for the next scene
  local clouds = RainManager.Instance()
  if rains then
    clouds:SetIntensityParams(true, 1, 9, 6, 4)
    clouds:SetLightningParams(true, 17, 0.6, 1)
    clouds:StartRain()
  else
    clouds:StopRain()
  end
end

-- To be called before the scene changes: the next one begins with a clear sky.
function sky.Forget()
  darkenLamps()
  light.Forget()
  isRaining, sky.isKnown = nil, false
end

function sky.Update()
  local now, strength = during(evening), during(rain)
  light.Set(now, strength)
  if now > 0.5 and not lights then
    lightLamps()
  elseif now < 0.5 and lights then
    darkenLamps()
  end
  if lights then
    turnLights()
  end
  local rains = strength > 0
  if rains ~= isRaining then
    changeWeather(rains)
  end
  -- At another pace all trees would jump aside.
  GlobalWindManager.Instance():SetParams(1, 4, 0.1, Vector4.Lerp(breeze, storm, strength))
  Engine.Shader.SetGlobalFloat('_WetFactor', wetness * strength)
end

return sky
