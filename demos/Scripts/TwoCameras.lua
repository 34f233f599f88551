-- two cameras side by side, a third one on a screen in the scene, and a box that follows the mouse
local Object, Material, Shader = Engine.SceneObject, Engine.Material, Engine.Shader
local v, colour = Vector3.New, Colour.New

local function block(kind, place, size, paint, shader)
  local made = Object.CreatePrimitive(kind)
  made.Transform.Position, made.Transform.LocalScale = place, size
  local material = Material.New(Shader.Find(shader or 'Standard'))
  material.Colour = paint
  made:FindComponent('MeshRenderer').SharedMaterial = material
  made:AddComponent(Engine.BoxCollider.BoundType())
  return made, material
end

block(4, v(0, 0, 0), v(1.6, 1, 1.6), colour(0.45, 0.55, 0.42, 1))
local posts = {}
for i = 0, 11 do
  local angle = i * math.pi / 6
  local post, paint = block(3, v(math.sin(angle) * 5, 1, math.cos(angle) * 5), v(0.8, 1, 0.8), colour(0.5 + 0.04 * i, 0.5, 1 - 0.05 * i, 1))
  posts[post] = paint.Colour
end
local runner = block(0, v(0, 0.5, 0), v(0.9, 0.9, 0.9), colour(1, 0.6, 0.15, 1))

local function camera(name, place, target, part)
  local made = Object.New(name, Engine.Camera.BoundType())
  made.Transform.Position = place
  made.Transform:LookAt(target)
  local seen = made:FindComponent('Camera')
  seen.ViewportRect, seen.ClearMode, seen.BackgroundColour = part, 1, colour(0.62, 0.74, 0.86, 1)
  return seen
end

local left = camera('front', v(0, 4.5, -12), v(0, 1, 0), Engine.Rect.New(0, 0, 0.5, 1))
local right = camera('above', v(0, 15, -0.1), v(0, 0, 0), Engine.Rect.New(0.5, 0, 0.5, 1))
right.Orthographic, right.OrthographicSize, right.BackgroundColour = true, 9, colour(0.3, 0.36, 0.42, 1)

-- What the runner sees is drawn into a texture, and the texture hangs on a frame.
local picture = Engine.RenderTexture.New(512, 288, 24)
local chaser = camera('runner', v(0, 0, 0), v(0, 0, 1), Engine.Rect.New(0, 0, 1, 1))
chaser.TargetTexture, chaser.FieldOfView = picture, 70
block(0, v(0, 3.6, 7.2), v(6.6, 3.9, 0.2), colour(0.15, 0.16, 0.2, 1))
local _, screen = block(5, v(0, 3.6, 7.05), v(6.2, 3.49, 1), colour(1, 1, 1, 1), 'Unlit')
screen.MainTexture = picture

local time, marked = 0, nil
function update(seconds)
  time = time + seconds
  local place = v(math.sin(time) * 3.2, 0.5, math.sin(time * 2) * 2)
  runner.Transform:LookAt(place + v(math.cos(time) * 3.2, 0, math.cos(time * 2) * 4))
  runner.Transform.Position = place
  chaser.Transform:SetPositionAndRotation(place + v(0, 1.2, 0), runner.Transform.Rotation)

  local mouse = Engine.Input.MousePosition
  local seen = mouse.x < Engine.Screen.Width / 2 and left or right
  local hit, what = Engine.Physics.RayCast(seen:ScreenToRay(mouse), nil)
  local post = hit and posts[what.collider.SceneObject] and what.collider.SceneObject
  if post ~= marked then
    if marked then marked:FindComponent('MeshRenderer').SharedMaterial.Colour = posts[marked] end
    if post then post:FindComponent('MeshRenderer').SharedMaterial.Colour = colour(1, 1, 0.4, 1) end
    marked = post
  end
end
