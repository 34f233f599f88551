-- The camera looks at somebody from the south and from above. The wheel brings it nearer.
local view = { distance = 9 }

local nearest, farthest = 5, 18
local slope = math.rad(32)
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
    local back = view.distance
    eye.Transform.Position = focus + Vector3.New(0, 1 + back * math.sin(slope), -back * math.cos(slope))
    eye.Transform.EulerAngles = Vector3.New(math.deg(slope), 0, 0)
  end
end

return view
