-- a gallery of materials: colours, pictures painted pixel by pixel, glass, and textures that move
local Object, Material, Shader, Picture = Engine.SceneObject, Engine.Material, Engine.Shader, Engine.Texture2D
local v2, v, colour = Vector2.New, Vector3.New, Colour.New
local Sphere, Cylinder, Cube = 1, 3, 0

local function paint(width, height, pixel)
  local colours = {}
  for y = 0, height - 1 do
    for x = 0, width - 1 do colours[#colours + 1] = colour(pixel(x / width, y / height)) end
  end
  local made = Picture.New(width, height)
  made:SetPixels(colours)
  made:Apply()
  return made
end

local checks = paint(64, 64, function(x, y)
  local light = (math.floor(x * 8) + math.floor(y * 8)) % 2 == 0
  return light and 0.95 or 0.25, light and 0.9 or 0.3, light and 0.8 or 0.4, 1
end)
local rainbow = paint(64, 16, function(x)
  local function wave(shift) return 0.5 + 0.5 * math.cos((x + shift) * math.pi * 2) end
  return wave(0), wave(1 / 3), wave(2 / 3), 1
end)
local marble = paint(128, 128, function(x, y)
  local vein = math.abs(math.sin((x + 0.25 * math.sin(y * 12) + 0.12 * math.sin(x * 25 + y * 31)) * 9))
  local light = 0.35 + 0.6 * vein ^ 0.4
  return light, light, light * 0.95, 1
end)

local moving, stands = {}, {}
local function exhibit(column, row, kind, make)
  local made = Object.CreatePrimitive(kind)
  made.Transform.Position = v((column - 2) * 2.4, 1 + row * 2.5, 0)
  made.Transform.LocalScale = kind == Cylinder and v(1.5, 0.8, 1.5) or v(1.6, 1.6, 1.6)
  local material = make()
  made:FindComponent('MeshRenderer').SharedMaterial = material
  stands[#stands + 1] = made.Transform
  return material
end

local function standard(hue, texture, tiling)
  return function()
    local made = Material.New(Shader.Find('Standard'))
    made.Colour, made.MainTexture, made.MainTextureScale = hue, texture, tiling or v2(1, 1)
    return made
  end
end
local white = colour(1, 1, 1, 1)

exhibit(0, 1, Sphere, standard(colour(0.85, 0.25, 0.2, 1)))
exhibit(1, 1, Sphere, standard(white, checks, v2(2, 1)))
exhibit(2, 1, Sphere, standard(white, marble, v2(2, 2)))
moving[1] = exhibit(3, 1, Sphere, standard(white, rainbow))
exhibit(4, 1, Sphere, function()
  local glass = Material.New(Shader.Find('Unlit Transparent'))
  glass.Colour = colour(0.5, 0.85, 1, 0.35)
  return glass
end)
exhibit(0, 0, Cube, standard(colour(0.3, 0.65, 0.35, 1)))
exhibit(1, 0, Cube, standard(colour(0.6, 0.8, 1, 1), checks))
exhibit(2, 0, Cylinder, standard(colour(1, 0.85, 0.6, 1), marble, v2(3, 1)))
moving[2] = exhibit(3, 0, Cube, standard(colour(0.8, 0.8, 0.8, 1), rainbow, v2(0.5, 1)))
local pulsing = exhibit(4, 0, Cube, function() return Material.New(Shader.Find('Unlit')) end)

-- The same material for all, a colour of its own for the renderer that has taken a copy.
local floor = Object.CreatePrimitive(4)
floor:FindComponent('MeshRenderer').Material.Colour = colour(0.32, 0.33, 0.38, 1)
floor.Transform.Position = v(0, -0.2, 0)

Engine.RenderSettings.Skybox = Material.New(Shader.Find('Sky'))
Engine.RenderSettings.Skybox:SetColour('_Top', colour(0.2, 0.28, 0.42, 1))
local eye = Object.New('eye', Engine.Camera.BoundType())
eye.Transform.Position = v(0, 3, -10.5)
eye.Transform:LookAt(v(0, 2.1, 0))

local time = 0
function update(seconds)
  time = time + seconds
  for _, material in ipairs(moving) do material.MainTextureOffset = v2(time * 0.25, 0) end
  pulsing:SetColour('_Color', Colour.Lerp(colour(0.2, 0.1, 0.4, 1), colour(1, 0.7, 0.3, 1), 0.5 + 0.5 * math.sin(time * 3)))
  for _, stand in ipairs(stands) do stand:Rotate(0, 25 * seconds, 0) end
end
