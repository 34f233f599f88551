-- What the examples of the documents take for granted, in a village where the hero stands. Added to the sample's main.lua;
-- "pages" holds the examples: { name, text }.
local crowd = require 'world.crowd'
local panels = require 'ui.panels'

local function object(name, ...)
  local made = Engine.SceneObject.New(name, ...)
  made.Transform:SetParent(UI.UIRoot.Instance:GetLayerObject(3).Transform, false)
  return made
end

local function control(class) return object('control'):AddComponent(class.BoundType()) end

-- The player drags the coin from the middle of the screen to the purse, once all examples have run.
local function pouch()
  local function part(name, parent, x, size)
    local made = Engine.SceneObject.New(name)
    local picture = made:AddComponent(UILib.ColorGraphic.BoundType())
    made.Transform:SetParent(parent, false)
    made.Transform.SizeDelta, made.Transform.AnchoredPosition = Vector2.New(size, size), Vector2.New(x, 0)
    return picture
  end
  local bag = part('bag', UI.UIRoot.Instance:GetLayerObject(9).Transform, 0, 600)
  return { bag = bag.Transform, purse = part('purse', bag.Transform, 200, 100).Transform, coin = part('coin', bag.Transform, 0, 100) }
end

local function strings(...)
  local list = Host.Array.New(Host.Type.Of('String'), select('#', ...))
  for i = 1, select('#', ...) do list:Set(i - 1, (select(i, ...))) end
  return list
end

local function context(bag, panel)
  local hero, here = crowd.hero.body, crowd.hero.position
  local curve = Engine.AnimationCurve.EaseInOut(0, 0, 1, 1)
  local colour = Colour.New(1, 1, 1, 1)
  local mover = Engine.SceneObject.New('mover')
  local pouch = pouch()
  return {
    hero = hero, entity = hero, entities = EntityManager.Instance(), head = hero:FindBone('bind_head'),
    place = here, here = here, there = here + Vector3.New(2, 0, 2), x = here.x, y = here.y, z = here.z, height = here.y,
    layers = 1, heroLayer = 1, groundLayer = 1, done = function() end, thunder = function() end,
    view = {
      cells = bag.cells, cell = bag.cell, start = control(UILib.Button), button = control(UILib.Button), music = control(UILib.Toggle),
      language = control(UILib.Dropdown), name = control(UILib.InputField), volume = control(UILib.Slider),
      bag = pouch.bag, purse = pouch.purse, coin = pouch.coin,
    },
    drop = function() print('the coin is in the purse') end,
    panel = { panel = panel }, viewTable = { portrait = bag.hero }, photo = bag.hero, image = control(UILib.RawImage),
    text = control(UI.UIRichText), sprites = strings('coin'),
    colour = colour, brown = colour, black = colour, white = colour, gold = colour,
    ticker = Engine.SceneObject.New('ticker'), mover = mover, rise = curve, grow = curve, fade = curve, name = object('name'),
    box = Engine.SceneObject.New('box'), object = hero,
    effect = { GetNode = function() return object('effect') end },
    house = Engine.SceneObject.Find('water'), list = { Viewport = bag.cells.Transform },
  }
end

local function run(values, name, text)
  local example, mistake = loadstring(text, name)
  if example then
    setfenv(example, setmetatable({}, { __index = function(_, key) return values[key] or _G[key] end }))
    _, mistake = pcall(example)
  end
  print(mistake and 'example fails: ' .. tostring(mistake) or 'example runs: ' .. name)
end

local update, isOver = Game.Update, false
function Game.Update(seconds)
  update(seconds)
  if not isOver and crowd.hero and crowd.hero.isReady then
    isOver = true
    panels.Open('bag', 3, function(bag, panel)
      local values = context(bag, panel)
      for _, page in ipairs(pages) do run(values, page[1], page[2]) end
      print('all examples have run')
    end)
  end
end
