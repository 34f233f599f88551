-- a small solar system: what turns about what is a matter of parents
local Object, Material, Shader = Engine.SceneObject, Engine.Material, Engine.Shader
local v = Vector3.New
local Cube, Sphere, Cylinder = 0, 1, 3

local function body(name, parent, distance, size, colour, shader, kind)
  local made = Object.CreatePrimitive(kind or Sphere)
  made.Name = name
  made.Transform:SetParent(parent, false)
  made.Transform.LocalPosition = v(distance, 0, 0)
  made.Transform.LocalScale = v(size, size, size)
  local material = Material.New(Shader.Find(shader or 'Standard'))
  material.Colour = colour
  made:FindComponent('MeshRenderer').SharedMaterial = material
  return made.Transform
end

-- An orbit is an empty object at the centre that turns and carries what hangs on it.
local orbits = {}
local function orbit(centre, degrees, tilt)
  local made = Object.New('orbit').Transform
  made:SetParent(centre, false)
  made.LocalEulerAngles = v(0, degrees * 7, tilt or 0)
  orbits[#orbits + 1] = { made, degrees }
  return made
end

local centre = Object.New('centre').Transform
body('sun', centre, 0, 3, Colour.New(1, 0.85, 0.4, 1), 'Unlit')
for _, planet in ipairs {
  { 'cinder', 2.6, 0.4, Colour.New(0.7, 0.6, 0.55, 1), 47 },
  { 'veil', 3.7, 0.7, Colour.New(0.95, 0.8, 0.55, 1), 35 },
  { 'home', 5.2, 0.8, Colour.New(0.3, 0.55, 0.95, 1), 29, moons = 1 },
  { 'rust', 6.6, 0.55, Colour.New(0.85, 0.4, 0.25, 1), 24, moons = 2 },
  { 'giant', 9.3, 1.9, Colour.New(0.85, 0.7, 0.55, 1), 13, moons = 4 },
  { 'halo', 13, 1.5, Colour.New(0.9, 0.82, 0.6, 1), 9, ring = true },
} do
  local name, distance, size, colour, speed = unpack(planet)
  local place = Object.New(name .. "'s place").Transform
  place:SetParent(orbit(centre, speed, 3), false)
  place.LocalPosition = v(distance, 0, 0)
  body(name, place, 0, size, colour)
  for moon = 1, planet.moons or 0 do
    body('moon', orbit(place, 60 + 25 * moon, 10 * moon), size * 0.6 + 0.28 * moon, 0.16, Colour.New(0.85, 0.85, 0.9, 1))
  end
  if planet.ring then
    local ring = orbit(place, 20, 25)
    for i = 1, 90 do
      local angle = i * math.pi * 2 / 90
      local stone = body('stone', ring, 0, 0.12, Colour.New(0.8, 0.75, 0.65, 1), nil, Cube)
      local radius = 1.35 + 0.18 * (i % 3)
      stone.LocalPosition = v(math.cos(angle) * radius, 0, math.sin(angle) * radius)
      stone:Rotate(i * 40, i * 70, 0)
    end
  end
end

math.randomseed(4)
for _ = 1, 250 do
  local star = body('star', nil, 0, 0.1 + math.random() * 0.12, Colour.New(1, 1, 1, 1), 'Unlit')
  star.Position = v(math.random() - 0.5, math.random() - 0.5, math.random() - 0.5):Normalized() * 60
end

local eye = Object.New('eye', Engine.Camera.BoundType())
eye.Tag = 'MainCamera'
local camera = eye:FindComponent('Camera')
camera.ClearMode, camera.BackgroundColour, camera.FieldOfView = 1, Colour.New(0.02, 0.02, 0.05, 1), 45
eye.Transform.Position = v(5, 16, -25)
eye.Transform:LookAt(v(0, -1, 0))

function update(seconds)
  for _, turning in ipairs(orbits) do turning[1]:Rotate(0, turning[2] * seconds, 0) end
  eye.Transform:RotateAround(v(0, 0, 0), v(0, 1, 0), 2 * seconds)
end
