-- Names, health and speech over heads, and what stands written over gates.
local panels = require 'ui.panels'

local overhead = {}

local gold, cream, red = Colour.New(1, 0.85, 0.45, 1), Colour.New(1, 0.96, 0.88, 1), Colour.New(1, 0.6, 0.5, 1)
local readable = 15 -- metres
local signHeight = 3.4 -- metres
local margin = Vector2.New(36, 24) -- of speech to the edges of its bubble
local speechWidth = 340

local view
local plates = {} -- by the actor's number
local signs = {} -- objects in the scene, over which they stand

function overhead.Open()
  if not view then
    panels.Open('overhead', 0, function(loaded) view = loaded end)
  end
end

-- Follows a place in the scene until that is gone.
local function copy(template, place)
  local object = Engine.EngineObject.Copy(template, view.rect)
  object:SetActive(true)
  UIFollowTarget.Follow(object.Transform, place, true)
  return object
end

local function part(plate, path, class)
  return plate.object.Transform:Find(path):FindComponent(class)
end

local function showHealth(plate, actor)
  plate.health = actor.health
  plate.bar.SceneObject:SetActive(actor.fullHealth > 0 and (actor.isMonster or actor.health < actor.fullHealth))
  plate.bar.Value = actor.health / math.max(1, actor.fullHealth)
end

local function makePlate(actor)
  local plate = { object = copy(view.plate, actor.body:FindBone('bind_head')) }
  plate.bar = part(plate, 'health', 'UILib.Slider')
  local name = part(plate, 'name', 'UILib.Text')
  name.Text, name.Colour = actor.name, actor.isMonster and red or actor.fullHealth == 0 and cream or gold
  return plate
end

local function hasPlate(actor, hero)
  return actor.isReady and actor:IsAlive() and hero and Vector3.Distance(actor.position, hero.position) < readable
end

local function remove(number)
  Engine.EngineObject.Destroy(plates[number].object)
  plates[number] = nil
end

-- Whoever is near the hero and can be seen has a plate.
function overhead.Update(actors, hero)
  if not view then
    return
  end
  for number in pairs(plates) do
    local actor = actors[number]
    if not actor or not hasPlate(actor, hero) then
      remove(number)
    end
  end
  for number, actor in pairs(actors) do
    if hasPlate(actor, hero) then
      local plate = plates[number] or makePlate(actor)
      plates[number] = plate
      if plate.health ~= actor.health then
        showHealth(plate, actor)
      end
    end
  end
end

-- False when the speaker is too far away.
function overhead.Say(number, text)
  local plate = plates[number]
  if not plate then
    return false
  end
  local bubble, label = plate.object.Transform:Find('speech'), part(plate, 'speech/text', 'UILib.Text')
  label.Text = text
  local width = math.min(speechWidth, label.PreferredWidth + margin.x + 2)
  bubble.SizeDelta = Vector2.New(width, 0)
  bubble.SizeDelta = Vector2.New(width, label.PreferredHeight + margin.y)
  bubble.SceneObject:SetActive(true)
  plate.object.Transform:MoveToLastSibling()
  plate.words = (plate.words or 0) + 1
  local words = plate.words
  Tweening.Tweens.VirtualTween.DelayedCall(3 + #text / 20, function()
    if plates[number] == plate and plate.words == words then
      bubble.SceneObject:SetActive(false)
    end
  end)
  return true
end

function overhead.AddSign(text, position)
  if view then
    local place = Engine.SceneObject.New('Sign')
    place.Transform.Position = position + Vector3.New(0, signHeight, 0)
    copy(view.sign, place.Transform):FindComponent('UILib.Text').Text = text
    signs[#signs + 1] = place
  end
end

-- The scene changes.
function overhead.Clear()
  for number in pairs(plates) do
    remove(number)
  end
  for _, sign in ipairs(signs) do
    Engine.EngineObject.Destroy(sign)
  end
  signs = {}
end

return overhead
