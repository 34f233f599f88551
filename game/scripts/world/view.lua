-- The camera looks at somebody from the south and from above, through whatever stands in between. The wheel brings it
-- nearer.
local view = { distance = 9 }

local nearest, farthest = 5, 18
local slope = 30 -- degrees
local chest = Vector3.New(0, 0.9, 0)
local freeSight = 1.1 -- metres around the line of sight
local focus

function view.Follow(position, seconds)
  -- Soft on the way, hard after a jump such as a new scene.
  if not focus or Vector3.Distance(focus, position) > 10 then
    focus = position
  end
  focus = Vector3.Lerp(focus, position, math.min(1, seconds * 8))
  view.distance = math.max(nearest, math.min(farthest, view.distance - Engine.Input.ScrollDelta.y))

  local eye = Engine.Camera.Main
  if eye then
    local angle = math.rad(slope)
    eye.Transform.Position = focus + chest + Vector3.New(0, math.sin(angle), -math.cos(angle)) * view.distance
    eye.Transform.EulerAngles = Vector3.New(slope, 0, 0)
  end
  local seen = position + chest
  Engine.Shader.SetGlobalVector('_SightTarget', Vector4.New(seen.x, seen.y, seen.z, freeSight))
end

return view
