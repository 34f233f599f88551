-- a settings panel that works, made of nothing but script calls
local Object, Parts, Clicks = Engine.SceneObject, Engine.UI, UI.ClickLuaListener
local v2, v3, colour = Vector2.New, Vector3.New, Colour.New
local Left, Top = 0, 2
local night, slate = colour(0.12, 0.14, 0.19, 0.95), colour(0.25, 0.29, 0.37, 1)
local sky, paper = colour(0.33, 0.6, 0.9, 1), colour(0.93, 0.95, 0.97, 1)

-- What the settings are for
local eye = Object.New('eye', Engine.Camera.BoundType()):FindComponent('Camera')
eye.SceneObject.Tag, eye.ClearMode, eye.BackgroundColour = 'MainCamera', 1, colour(0.55, 0.66, 0.76, 1)
eye.Transform.Position = v3(1.7, 0, -6)
local box = Object.CreatePrimitive(0)
local paint = box:FindComponent('MeshRenderer').Material
local speed, wanted, isTurning = 40, paint.Colour, true

-- Parts: places count from the upper left corner of the parent.
local root = UI.UIRoot.Instance
root:Init()
local font = Engine.Font.CreateDynamic('WenQuanYi Micro Hei', 18)

local function part(class, parent, x, y, width, height)
  local made = Object.New('part', Engine.UiRect.BoundType())
  made.Layer = parent.Layer
  local rect = made.Transform
  rect:SetParent(parent.Transform, false)
  rect:SetInset(Left, x, width)
  rect:SetInset(Top, y, height)
  return made:AddComponent(class.BoundType())
end

local function fill(component, inset)
  local rect = component.SceneObject.Transform
  rect.AnchorMin, rect.AnchorMax = v2(0, 0), v2(1, 1)
  rect.OffsetMin, rect.OffsetMax = v2(inset or 0, inset or 0), v2(-(inset or 0), -(inset or 0))
  return component
end

local function panel(parent, x, y, width, height, shade)
  local made = part(Parts.Image, parent, x, y, width, height)
  made.Colour = shade
  return made
end

local function label(parent, text, x, y, width, height, size)
  local made = part(Parts.Text, parent, x, y, width, height)
  made.Font, made.FontSize, made.Alignment, made.Colour, made.RaycastTarget = font, size or 20, 3, paper, false
  made.Text = text
  return made
end

-- Controls, each with its name before it
local board = panel(root:GetLayerObject(3), 760, 110, 460, 500, night).SceneObject
label(board, 'Settings', 30, 20, 300, 50, 34)
local row = 90

local function named(text)
  label(board, text, 30, row, 150, 36)
  row = row + 62
  return row - 62
end

local watched = {}
local function watch(read, changed)
  watched[#watched + 1] = { read = read, changed = changed }
end

local function slider(text, least, most, value, changed)
  local y = named(text)
  local back = panel(board, 180, y + 10, 190, 16, slate)
  local made = back.SceneObject:AddComponent(Parts.Slider.BoundType())
  made.FillRect = fill(panel(back.SceneObject, 0, 0, 0, 0, sky)).SceneObject.Transform
  local handle = fill(panel(back.SceneObject, 0, 0, 0, 0, paper))
  handle.SceneObject.Transform.SizeDelta = v2(14, 12)
  made.HandleRect, made.TargetGraphic = handle.SceneObject.Transform, handle
  made.MinValue, made.MaxValue = least, most
  made.Value = value
  local shown = label(board, '', 385, y, 60, 36)
  watch(function() return made.Value end, function(now)
    shown.Text = ('%.1f'):format(now)
    changed(now)
  end)
  return made
end

local function toggle(text, isOn, changed)
  local back = panel(board, 180, named(text) + 3, 30, 30, paper)
  local made = back.SceneObject:AddComponent(Parts.Toggle.BoundType())
  made.OnGraphic = fill(panel(back.SceneObject, 0, 0, 0, 0, sky), 5)
  made.OnGraphic.RaycastTarget = false
  made.TargetGraphic, made.IsOn = back, isOn
  watch(function() return made.IsOn end, changed)
  return made
end

local function choice(text, names, changed)
  local y = named(text)
  local buttons = {}
  local function pick(number)
    for i, button in ipairs(buttons) do button.Colour = i == number and sky or slate end
    changed(number)
  end
  for i, name in ipairs(names) do
    local back = panel(board, 180 + (i - 1) * 88, y, 80, 36, slate)
    fill(label(back.SceneObject, name, 0, 0, 0, 0, 18)).Alignment = 4
    back.SceneObject:AddComponent(Parts.Button.BoundType()).TargetGraphic = back
    buttons[i] = back
    Clicks.Get(back.SceneObject).onClick = function() pick(i) end
  end
  pick(1)
  return pick
end

local size = slider('Size', 0.5, 2, 1, function(now) box.Transform.LocalScale = v3(now, now, now) end)
local pace = slider('Speed', 0, 180, 40, function(now) speed = now end)
local sight = slider('Sight', 30, 90, 60, function(now) eye.FieldOfView = now end)
local turning = toggle('Turning', true, function(now) isTurning = now end)
local pick = choice('Colour', { 'Clay', 'Leaf', 'Night' }, function(number)
  wanted = ({ colour(0.9, 0.5, 0.35, 1), colour(0.4, 0.75, 0.4, 1), colour(0.3, 0.35, 0.7, 1) })[number]
end)

local reset = panel(board, 30, row + 10, 400, 48, sky)
fill(label(reset.SceneObject, 'As it was', 0, 0, 0, 0, 22)).Alignment = 4
Clicks.Get(reset.SceneObject).onClick = function()
  size.Value, pace.Value, sight.Value, turning.IsOn = 1, 40, 60, true
  pick(1)
end

function update(seconds)
  for _, value in ipairs(watched) do
    local now = value.read()
    if now ~= value.last then
      value.last = now
      value.changed(now)
    end
  end
  paint.Colour = Colour.Lerp(paint.Colour, wanted, math.min(seconds * 6, 1))
  if isTurning then box.Transform:Rotate(speed * seconds * 0.4, speed * seconds, 0) end
end
