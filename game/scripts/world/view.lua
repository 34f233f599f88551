-- The camera looks at somebody from the south and from above, through whatever stands in between: houses fade as a whole,
-- from everything else goes what covers the hero.
local view = { distance = 9 }

local nearest, farthest = 5, 18
local slope = math.rad(30)
local toEye = Vector3.New(0, math.sin(slope), -math.cos(slope))
local chest = Vector3.New(0, 0.9, 0)
local afoot, mounted = 0.9, 1.3 -- metres up to the hero's middle, and so many from there
local houses = 1 -- the layer of all that has none of its own; only houses have colliders there
local sides = { -4, 0, 4 } -- metres from the camera: what is near it fills much of the picture
local faded, fadeSpeed = 1, 3
local focus
local veils = {} -- how thin a house is, by the number of its object: { material, amount }

local function fadeHouses(from, seconds)
  local isInTheWay = {}
  for _, aside in ipairs(sides) do
    local toSide = toEye * view.distance + Vector3.New(aside, 0, 0)
    local hits, count = Engine.Physics.RayCastAll(from, toSide, toSide:Length(), houses)
    for i = 0, count - 1 do
      local house = hits:Get(i).collider
      local number = house:InstanceId()
      isInTheWay[number] = true
      veils[number] = veils[number] or { material = house:FindComponent('Renderer').Material, amount = 0 }
    end
  end
  for number, veil in pairs(veils) do
    local step = isInTheWay[number] and seconds * fadeSpeed or -seconds * fadeSpeed
    veil.amount = math.max(0, math.min(faded, veil.amount + step))
    veil.material:SetFloat('_Veil', veil.amount)
  end
end

function view.ComeNearer(metres)
  view.distance = math.max(nearest, math.min(farthest, view.distance - metres))
end

-- To be called before the scene changes.
function view.Forget()
  focus, veils = nil, {}
end

function view.Follow(position, isRiding, seconds)
  -- Soft on the way, hard after a jump such as a new scene.
  if not focus or Vector3.Distance(focus, position) > 10 then
    focus = position
  end
  focus = Vector3.Lerp(focus, position, math.min(1, seconds * 8))

  local middle = isRiding and mounted or afoot
  local eye, seen = Engine.Camera.Main, position + Vector3.New(0, middle, 0)
  if eye then
    -- A narrow window shows as much from further away.
    local narrow = math.max(1, math.sqrt(1.1 * Engine.Screen.Height / Engine.Screen.Width))
    eye.Transform.Position = focus + chest + toEye * (view.distance * narrow)
    eye.Transform.EulerAngles = Vector3.New(math.deg(slope), 0, 0)
  end
  Engine.Shader.SetGlobalVector('_SightTarget', Vector4.New(seen.x, seen.y, seen.z, middle))
  fadeHouses(seen, seconds)
end

return view
