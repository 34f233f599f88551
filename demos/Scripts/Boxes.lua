-- boxes pushed about: a wall is knocked over, throw after throw, and built again
local Object, Material, Shader = Engine.SceneObject, Engine.Material, Engine.Shader
local v, colour = Vector3.New, Colour.New
local Impulse = 2

local function solid(kind, place, size, paint, mass)
  local made = Object.CreatePrimitive(kind)
  made.Transform.Position, made.Transform.LocalScale = place, size
  made:FindComponent('MeshRenderer').Material.Colour = paint
  made:AddComponent(Engine.BoxCollider.BoundType())
  if not mass then return made end
  local body = made:AddComponent(Engine.Rigidbody.BoundType())
  body.Mass = mass
  return made, body
end

solid(0, v(0, -0.5, 0), v(30, 1, 30), colour(0.38, 0.45, 0.4, 1))
solid(0, v(6.5, 0.4, 2), v(1, 1.8, 9), colour(0.3, 0.33, 0.4, 1))

local parts = {}
local function build()
  for _, part in ipairs(parts) do Object.Destroy(part) end
  parts = {}
  for row = 0, 6 do
    for column = 0, 6 do
      local place = v(column * 1.02 - 3 + (row % 2) * 0.5, 0.5 + row, 3)
      parts[#parts + 1] = solid(0, place, v(1, 1, 1), colour(0.85 - 0.05 * row, 0.45 + 0.05 * column, 0.3, 1), 1)
    end
  end
end
build()

local function throw(number)
  local from = v(math.sin(number * 2.4) * 6, 2.5, -8)
  local block, body = solid(0, from, v(1.1, 1.1, 1.1), colour(0.25, 0.4, 0.8, 1), 8)
  parts[#parts + 1] = block
  body:AddForce((v(0, 3.5, 3) - from):Normalized() * 150, Impulse)
end

local eye = Object.New('eye', Engine.Camera.BoundType())
local camera = eye:FindComponent('Camera')
camera.ClearMode, camera.BackgroundColour = 1, colour(0.7, 0.8, 0.9, 1)
eye.Transform.Position = v(-7, 6.5, -12)
eye.Transform:LookAt(v(0.5, 1.8, 2))

local time, thrown = 0, 0
function update(seconds)
  time = time + seconds
  if time > 1 + thrown * 1.5 then
    thrown = thrown + 1
    throw(thrown)
  end
  if thrown == 6 then
    time, thrown = 0, 0
    build()
  end
end
