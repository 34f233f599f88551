-- The camera looks at somebody from the south and from above. The wheel brings it nearer.
local view = { distance = 9 }

local nearest, farthest = 5, 18
local lowest, highest = 32, 84 -- degrees
local buildings = 1 -- the layer of all that has none of its own
local slope = lowest
local focus

local function toEye(degrees)
  local angle = math.rad(degrees)
  return Vector3.New(0, math.sin(angle), -math.cos(angle))
end

function view.Follow(position, seconds)
  -- Soft on the way, hard after a jump such as a new scene.
  if not focus or Vector3.Distance(focus, position) > 10 then
    focus = position
  end
  focus = Vector3.Lerp(focus, position, math.min(1, seconds * 8))
  view.distance = math.max(nearest, math.min(farthest, view.distance - Engine.Input.ScrollDelta.y))

  -- Behind a house it looks over the roof.
  local knees, free = focus + Vector3.New(0, 0.4, 0), lowest
  while free < highest and Engine.Physics.RayCast(knees, toEye(free), view.distance, buildings) do
    free = free + 4
  end
  slope = slope + (free - slope) * math.min(1, seconds * 5)

  local eye = Engine.Camera.Main
  if eye then
    eye.Transform.Position = focus + Vector3.New(0, 1, 0) + toEye(slope) * view.distance
    eye.Transform.EulerAngles = Vector3.New(slope, 0, 0)
  end
end

return view
