-- What sends the hero about: clicks, a button that is held, and the keys W A S D or the arrows.
local crowd = require 'world.crowd'
local hero = require 'logic.hero'
local walking = require 'logic.walking'

local steering = {}

local touches = SceneTouchLayer.Instance()

local longPress = 0.3 -- seconds
local longestFrame = 1 / 15 -- counts for so long at most, or each click on a slow machine would be a held button
local stepPause, stepLength = 0.15, 2

local pointer, pressedFor, hasLed
local usesKeys, pause = false, 0

function steering.Start()
  touches.onPressFunc = function(point) pointer, pressedFor, hasLed = point, 0, false end
  touches.onDragFunc = function(point) pointer = point end
  touches.onReleaseFunc = function() pointer = nil end
  touches.onClickFunc = function(point)
    if not hasLed then
      hero.Click(point)
    end
  end
end

-- The keys are the player's own while nothing is being written.
function steering.Update(seconds, hasKeys)
  pause = pause - seconds
  if pointer then
    pressedFor = pressedFor + math.min(seconds, longestFrame)
  end
  local x = hasKeys and Engine.Input.RawAxis('Horizontal') or 0
  local z = hasKeys and Engine.Input.RawAxis('Vertical') or 0
  local isLed, wasLed = x ~= 0 or z ~= 0, usesKeys
  usesKeys = isLed
  if not crowd.GetLivingHero() then
    return
  end
  if wasLed and not isLed then
    walking.Stop()
  end
  if pause > 0 then
    return
  end
  if isLed then
    pause = stepPause
    hero.Pause()
    walking.Towards(x, z, stepLength)
  elseif pointer and pressedFor > longPress then
    pause, hasLed = stepPause, true
    hero.Pause()
    walking.ToSeen(pointer)
  end
end

return steering
