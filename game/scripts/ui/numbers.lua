-- Numbers that fly up from whoever was hit or healed. They are used again and again.
local numbers = {}

local count = 24
local seconds = 1.1
local size = 0.011 -- metres a pixel
local rise = Engine.AnimationCurve.EaseInOut(0, 0, seconds, 95)
local grow = Engine.AnimationCurve.New()
grow:AddKey(0, 0.4)
grow:AddKey(0.12, 1.5)
grow:AddKey(0.3, 1)
grow:AddKey(seconds, 0.9)
local fade = Engine.AnimationCurve.New()
fade:AddKey(0, 1)
fade:AddKey(seconds * 0.6, 1)
fade:AddKey(seconds, 0)

local root
local texts, last = {}, 0

local function make()
  if not root then
    root = Engine.SceneObject.New('Numbers')
    root:AddComponent(HUDTextControl.BoundType())
    Engine.EngineObject.Keep(root)
  end
  local place, mover = Engine.SceneObject.New('Place'), Engine.SceneObject.New('Mover')
  place.Transform:SetParent(root.Transform, false)
  place.Transform.LocalScale = Vector3.New(size, size, size)
  mover.Transform:SetParent(place.Transform, false)
  local text = UIMeshText.Create(mover)
  text.AtlasName = 'digits'
  return { text = text, place = place.Transform, mover = mover.Transform }
end

-- The kind is the letter of a set of digits: g for given, t for taken, h for healed.
function numbers.Show(number, kind, position)
  local eye = Engine.Camera.Main
  if not eye then
    return
  end
  last = last % count + 1
  local entry = texts[last] or make()
  texts[last] = entry
  local digits = tostring(number)
  entry.text.TextLen = ('2'):rep(#digits)
  entry.text.Text = digits:gsub('%d', kind .. '%0')
  entry.text.Transform.LocalPosition = Vector3.New(-entry.text:Width() / 2, 0, 0)
  entry.mover.LocalPosition = Vector3.New(0, 0, 0)
  entry.place:SetPositionAndRotation(position, eye.Transform.Rotation)
  HUDText.AttachSimple(entry.text.SceneObject, seconds, nil, rise, grow, fade, nil)
end

function numbers.Clear()
  Engine.EngineObject.Destroy(root)
  root, texts = nil, {}
end

return numbers
