-- The camera looks at somebody from the south and from above, through whatever stands in between: houses fade as a whole,
-- from everything else goes what covers the hero.
local view = {}

local nearest, farthest = 5, 18
local wanted, distance = 9, 9 -- where the wheel has it, and how far it is
local slope = math.rad(30)
local toEye = Vector3.New(0, math.sin(slope), -math.cos(slope))
local chest = Vector3.New(0, 0.9, 0)
local afoot, mounted = 0.9, 1.3 -- metres up to the hero's middle, and so many from there
local houses = 1 -- the layer of all that has none of its own; only houses have colliders there
-- Where to look for houses, in metres from the camera: what is near it fills much of the picture, also roofs below it.
local places = {
  Vector3.New(-4, 0, 0), Vector3.New(0, 0, 0), Vector3.New(4, 0, 0),
  Vector3.New(-4, -2.5, 0), Vector3.New(0, -2.5, 0), Vector3.New(4, -2.5, 0),
}
local faded, fadeSpeed = 1, 3
local focus
local veils = {} -- how thin a house is, by the number of its object: { materials, amount }

-- Of all that belongs to it: the sails of a mill are objects below it.
local function materialsOf(house)
  local materials, renderers, count = {}, house:ComponentsBelow(Engine.Renderer.BoundType())
  for i = 0, count - 1 do
    local own = renderers:Get(i).Materials
    for j = 0, own.Length - 1 do
      materials[#materials + 1] = own:Get(j)
    end
  end
  return materials
end

local function setVeil(veil, amount)
  veil.amount = amount
  for _, material in ipairs(veil.materials) do
    material:SetFloat('_Veil', amount)
  end
end

local function fadeHouses(from, seconds)
  local isInTheWay = {}
  for _, place in ipairs(places) do
    local toPlace = toEye * distance + place
    local hits, count = Engine.Physics.RayCastAll(from, toPlace, toPlace:Length(), houses)
    for i = 0, count - 1 do
      local house = hits:Get(i).collider
      local number = house:InstanceId()
      isInTheWay[number] = true
      veils[number] = veils[number] or { materials = materialsOf(house), amount = 0 }
    end
  end
  for number, veil in pairs(veils) do
    local step = isInTheWay[number] and seconds * fadeSpeed or -seconds * fadeSpeed
    setVeil(veil, math.max(0, math.min(faded, veil.amount + step)))
    if veil.amount == 0 then
      veils[number] = nil
    end
  end
end

function view.ComeNearer(metres)
  wanted = math.max(nearest, math.min(farthest, wanted - metres))
end

-- To be called before the scene changes, or the hero comes to another place in it.
function view.Forget()
  for _, veil in pairs(veils) do
    setVeil(veil, 0)
  end
  focus, veils = nil, {}
end

function view.Follow(position, isRiding, seconds)
  -- Soft on the way, hard after a jump such as a new scene.
  if not focus or Vector3.Distance(focus, position) > 10 then
    focus = position
  end
  local part = math.min(1, seconds * 8)
  focus, distance = Vector3.Lerp(focus, position, part), distance + (wanted - distance) * part

  local middle = isRiding and mounted or afoot
  local eye, seen = Engine.Camera.Main, position + Vector3.New(0, middle, 0)
  if eye then
    -- A narrow window shows as much from further away.
    local narrow = math.max(1, math.sqrt(1.1 * Engine.Screen.Height / Engine.Screen.Width))
    eye.Transform.Position = focus + chest + toEye * (distance * narrow)
    eye.Transform.EulerAngles = Vector3.New(math.deg(slope), 0, 0)
  end
  Engine.Shader.SetGlobalVector('_SightTarget', Vector4.New(seen.x, seen.y, seen.z, middle))
  fadeHouses(seen, seconds)
end

return view
