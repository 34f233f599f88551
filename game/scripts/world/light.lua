-- Light: edges are smooth, lamps shine, the evening is blue, and the sun casts shadows. Without a graphics card the processor
-- draws, for which samples and shadows would be too much: it smooths the finished picture, and shadows are painted on the ground.
local tweens = Tweening.Tweens.TweenShortcuts

local light = {}

local hasCard = Engine.SystemInfo.Shadows
local drawsAll = hasCard -- true: without a card, too, however long that takes
local isSmooth = true
local speed = FrameRateMonitor.Instance()

local shadows, wetShadows = 0.7, 0.35 -- how dark they are
local sunshine, moonshine = Colour.New(1, 0.91, 0.76, 1), Colour.New(0.18, 0.24, 0.42, 1)
local night = {
  AmbientSky = Colour.New(0.2, 0.25, 0.42, 1), AmbientEquator = Colour.New(0.26, 0.22, 0.31, 1),
  AmbientGround = Colour.New(0.2, 0.16, 0.22, 1), FogColour = Colour.New(0.2, 0.23, 0.4, 1),
}
local nightSky = {
  _Top = Colour.New(0.09, 0.13, 0.29, 1), _Horizon = Colour.New(0.42, 0.34, 0.46, 1), _Ground = Colour.New(0.2, 0.23, 0.4, 1),
}
local lampshine = 1.5
local scene -- { sun, lamps, day, daySky, darkness, rain } of the one that stands; it may do without sun, lamps and sky
local shown -- on a panel

local function smoothEdges()
  GraphicsQuality.SetAntiAliasing(drawsAll and 4 or 1)
  ScreenEffectManager.SetHeightFog(isSmooth and not drawsAll, 0, 0, 0, 0, 0, sunshine, false, false) -- none is seen
  ScreenEffectManager.SetFxaa(true) -- as part of the fog
end

-- Says how many frames a second are enough. Some screens show only 30, and not all say how many.
local function expectFrames()
  local enough, rate = hasCard and 40 or 25, Engine.Screen.CurrentResolution.RefreshRate
  speed:SetThresholds(rate > 0 and math.min(enough, rate * 0.7) or enough, 0)
end

-- What burns in the evening: all that the scene calls flame.
function light.Flames()
  local flames, eye = {}, Engine.Camera.Main
  if not eye then -- as where the scene's camera lacks its tag
    return flames
  end
  local parts, count = eye.Transform.Root:ComponentsBelow(Engine.Transform.BoundType())
  for i = 0, count - 1 do
    if parts:Get(i).Name == 'flame' then
      flames[#flames + 1] = parts:Get(i)
    end
  end
  return flames
end

local function look()
  local sun, sky = Engine.SceneObject.Find('Sun'), Engine.RenderSettings.Skybox
  scene = { sun = sun and sun:FindComponent('Light'), lamps = {}, day = {}, daySky = {} }
  for _, flame in ipairs(light.Flames()) do
    scene.lamps[#scene.lamps + 1] = flame:FindComponent('Light')
  end
  for name in pairs(night) do
    scene.day[name] = Engine.RenderSettings[name]
  end
  for name in pairs(sky and nightSky or {}) do
    scene.daySky[name] = sky:GetColour(name)
  end
  smoothEdges()
  expectFrames()
end

-- What takes long ends until the next start: without it there would be enough frames again at once, and so on.
local function spareTheWeak()
  local isAskedFor = drawsAll and not hasCard or Engine.Time.CaptureFrameRate > 0
  if isSmooth and speed:GetBand() > 0 and not isAskedFor then
    drawsAll, isSmooth, scene.darkness = false, false, nil
    smoothEdges()
  end
end

-- Leaves out the disc that lies below whoever stands there.
local function forRenderers(model, change)
  local disc, renderers, count = model:GetBlobShadowNode(), model:GetModelNode():ComponentsBelow(Engine.Renderer.BoundType())
  for i = 0, count - 1 do
    local renderer = renderers:Get(i)
    if not (disc and renderer.Transform:IsChildOf(disc.Transform)) then
      change(renderer)
    end
  end
end

-- Who is on a panel is seen as by day.
local function brighten()
  if not (shown and scene) then
    return
  end
  local byDay, atNight = scene.day.AmbientEquator + sunshine * 0.4, night.AmbientEquator + moonshine * 0.4
  local now = Colour.Lerp(byDay, atNight, scene.darkness)
  local brightness = Colour.New(byDay.r / now.r, byDay.g / now.g, byDay.b / now.b, 1)
  forRenderers(shown, function(renderer)
    renderer.Material:SetColour('_Color', brightness)
  end)
end

-- How dark it is, and how much it rains, from 0 to 1.
function light.Set(darkness, rain)
  if not scene then
    look()
  end
  spareTheWeak()
  if darkness == scene.darkness and rain == scene.rain then
    return
  end
  scene.darkness, scene.rain = darkness, rain
  for name, colour in pairs(night) do
    Engine.RenderSettings[name] = Colour.Lerp(scene.day[name], colour, darkness)
  end
  for name, colour in pairs(scene.daySky) do
    Engine.RenderSettings.Skybox:SetColour(name, Colour.Lerp(colour, nightSky[name], darkness))
  end
  if scene.sun then
    tweens.Colour(scene.sun, Colour.Lerp(sunshine, moonshine, darkness), 0)
    tweens.ShadowStrength(scene.sun, drawsAll and shadows + (wetShadows - shadows) * rain or 0, 0)
  end
  -- On ground that is still light they would glare.
  for _, lamp in ipairs(scene.lamps) do
    tweens.Intensity(lamp, lampshine * math.max(0, darkness * 2 - 1), 0)
  end
  brighten()
end

-- To be told of the model that a panel shows, and of nil before it ends.
function light.Show(model)
  shown = model
  brighten()
end

-- To be called before the scene changes: all of them share the sky.
function light.Forget()
  if scene then
    light.Set(0, 0)
  end
  scene = nil
end

-- Lets a model cast shadows, and walk through those of others.
function light.FallOn(model)
  if drawsAll then
    forRenderers(model, function(renderer)
      renderer.ShadowCasting, renderer.ReceiveShadows = 1, true
    end)
  end
end

return light
