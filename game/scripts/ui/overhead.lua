-- Names, health and speech over heads, and what stands written over gates.
local panels = require 'ui.panels'

local overhead = {}

local gold, cream, red = Colour.New(1, 0.85, 0.45, 1), Colour.New(1, 0.96, 0.88, 1), Colour.New(1, 0.6, 0.5, 1)
local readable = 15 -- metres
local signHeight = 3.4 -- metres
local margin = Vector2.New(36, 24) -- of speech to the edges of its bubble
local speechWidth, lineHeight = 340, 28
local speechBottom = 48 -- above the point that its plate follows
local figure = Vector2.New(100, 140) -- how large the hero is seen
local untanglePause = 0.2 -- seconds
local newPerFrame = 5 -- a crowd that arrives at once gets its plates one after the other

local view
local plates = {} -- by the actor's number
local nextUntangling = 0
local signs = {} -- { text, place }: an object in the scene, over which it stands

-- Follows a place in the scene until that is gone.
local function copy(template, place)
  local object = Engine.EngineObject.Copy(template, view.rect)
  object:SetActive(true)
  UIFollowTarget.Follow(object.Transform, place, true)
  return object
end

local function showSign(sign)
  copy(view.sign, sign.place.Transform):FindComponent('UILib.Text').Text = sign.text
end

-- The server may have named signs before the panel is loaded.
function overhead.Open()
  if not view then
    panels.Open('overhead', 0, function(loaded)
      view = loaded
      for _, sign in ipairs(signs) do
        showSign(sign)
      end
    end)
  end
end

local function part(plate, path, class)
  return plate.object.Transform:Find(path):FindComponent(class)
end

local function showHealth(plate, actor)
  plate.health = actor.health
  plate.bar.SceneObject:SetActive(actor.fullHealth > 0 and (actor.isMonster or actor.health < actor.fullHealth))
  plate.bar.Value = actor.health / math.max(1, actor.fullHealth)
end

local function makePlate(actor, isOwn)
  local head = actor.body:FindBone('bind_head') or actor.body:GetModelTransform() -- not everybody has one
  local plate = { object = copy(view.plate, head), isNamed = true }
  plate.rect = plate.object:FindComponent('UiRect')
  plate.bar = part(plate, 'health', 'UILib.Slider')
  local name = part(plate, 'name', 'UILib.Text')
  name.Text, name.Colour = isOwn and '' or actor.name, actor.isMonster and red or actor.fullHealth == 0 and cream or gold
  plate.name, plate.width = name.SceneObject, name.PreferredWidth
  return plate
end

-- Speech that would hide the hero, who stands behind the speaker, begins beside his head, but within the window.
local function stepAside(plate, own)
  local size = plate.bubble.SizeDelta
  local way = (size.x + figure.x) / 2
  if not own or own.y <= plate.y or own.y - figure.y > plate.y + speechBottom + size.y
    or math.abs(own.x - plate.x) > way then
    return 0
  end
  local x = own.x + (own.x > plate.x and -way or way)
  return math.max(size.x / 2, math.min(view.rect.Rect.Width - size.x / 2, x)) - plate.x
end

-- Speech floats above that of whoever stands lower on the screen.
local function stackSpeech(order, own)
  local below = {}
  for _, plate in ipairs(order) do
    if plate.bubble then
      plate.aside = plate.aside or stepAside(plate, own)
      local size, x, bottom = plate.bubble.SizeDelta, plate.x + plate.aside, plate.y + speechBottom
      for _, other in ipairs(below) do
        if math.abs(x - other.x) < (size.x + other.width) / 2 then
          bottom = math.max(bottom, other.top)
        end
      end
      plate.bubble.AnchoredPosition = Vector2.New(plate.aside, bottom - plate.y)
      below[#below + 1] = { x = x, width = size.x, top = bottom + size.y }
    end
  end
end

-- Of names that would lie over each other only the nearest is shown, which is the lowest on the screen.
local function untangle(own)
  local order = {}
  for _, plate in pairs(plates) do
    local place = plate.rect.AnchoredPosition
    plate.x, plate.y = place.x, place.y
    order[#order + 1] = plate
  end
  table.sort(order, function(a, b) return a.y < b.y end)
  stackSpeech(order, own)
  for i, plate in ipairs(order) do
    local isNamed = true
    for j = i - 1, 1, -1 do
      local other = order[j]
      if plate.y - other.y > lineHeight then
        break
      end
      if other.isNamed and math.abs(plate.x - other.x) < (plate.width + other.width) / 2 then
        isNamed = false
        break
      end
    end
    if isNamed ~= plate.isNamed then
      plate.isNamed = isNamed
      plate.name:SetActive(isNamed)
    end
  end
end

local function hasPlate(actor, hero)
  return actor.isReady and actor:IsAlive() and hero and Vector3.Distance(actor.position, hero.position) < readable
end

local function remove(number)
  Engine.EngineObject.Destroy(plates[number].object)
  plates[number] = nil
end

-- Whoever is near the hero and can be seen has a plate. Who the player is stands at the top of the screen.
function overhead.Update(actors, hero)
  if not view then
    return
  end
  local left = newPerFrame
  for number in pairs(plates) do
    local actor = actors[number]
    if not actor or not hasPlate(actor, hero) then
      remove(number)
    end
  end
  for number, actor in pairs(actors) do
    if (plates[number] or left > 0) and hasPlate(actor, hero) then
      if not plates[number] then
        plates[number], left = makePlate(actor, actor == hero), left - 1
      end
      if plates[number].health ~= actor.health then
        showHealth(plates[number], actor)
      end
    end
  end
  if Engine.Time.Time >= nextUntangling then
    nextUntangling = Engine.Time.Time + untanglePause
    untangle(hero and plates[hero.number])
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
  plate.bubble, plate.aside, nextUntangling = bubble, nil, 0
  plate.words = (plate.words or 0) + 1
  local words = plate.words
  Tweening.Tweens.VirtualTween.DelayedCall(3 + #text / 20, function()
    if plates[number] == plate and plate.words == words then
      bubble.SceneObject:SetActive(false)
      plate.bubble = nil
    end
  end)
  return true
end

function overhead.AddSign(text, position)
  local sign = { text = text, place = Engine.SceneObject.New('Sign') }
  sign.place.Transform.Position = position + Vector3.New(0, signHeight, 0)
  signs[#signs + 1] = sign
  if view then
    showSign(sign)
  end
end

-- The scene changes.
function overhead.Clear()
  for number in pairs(plates) do
    remove(number)
  end
  for _, sign in ipairs(signs) do
    Engine.EngineObject.Destroy(sign.place)
  end
  signs = {}
end

return overhead
