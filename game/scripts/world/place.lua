-- The scene that the hero is in. Scenes lie in game/scene: one unit is a metre, x runs east, z north.
local place = {
  name = nil, isChanging = false,
  onFailure = function() end, -- hears each time that the way could not be downloaded
}

local switch = TerrainHelper.Instance()
local mesh = NavMeshNavigator.Instance()

-- A switch that has failed, as without a network, is begun again after a while.
local secondsBetweenTries = 5
local pause, again = 0, nil

-- Changes the scene and calls done when it stands. show(part, text) hears how far it is, from 0 to 1.
function place.Enter(name, done, show)
  show = show or function() end
  place.name, place.isChanging, again = nil, true, nil

  local function progress(stage, part)
    if stage == 'Downloading' and part > 0 and not again then
      show(part, 'Downloading')
    elseif stage == 'FinishSceneLoad' then
      place.name, place.isChanging = name, false
      ClientUtil.SetPlaneReflection(true, 512, 'water')
      switch:EndSceneChange()
      done()
    end
  end

  local function tip(stage)
    if stage == 'DownloadFailed' and not again then -- each file that is missing says so
      show(0, 'Cannot download: no network or full disk')
      pause, again = secondsBetweenTries, function() place.Enter(name, done, show) end
      place.onFailure()
    end
  end

  switch:ChangeSceneSimple(name, name, Vector3.New(0, 0, 0), nil, nil, progress, tip)

  -- The host fetches them anyway, but tells how far it is only of files that were named.
  for _, path in ipairs { switch:FormatSceneBundlePath(name), switch:FormatConfigBundlePath(name) } do
    switch:AddSceneResource(path)
  end
  switch:DownloadSceneResources(nil)
end

-- To be called while the scene changes.
function place.Update(seconds)
  pause = pause - seconds
  if again and pause < 0 then
    again()
  end
end

-- The point on the ground.
function place.Ground(x, z)
  return Vector3.New(x, switch:GetGroundHeight(x, z), z)
end

-- The corners of a way over bridges and around walls, the start left out. It ends as near to the goal as one can get; nil
-- when one cannot get anywhere.
function place.FindWay(from, to)
  local way
  mesh:CalculatePath(from, to, function(isFound, _, corners, count)
    if isFound then
      way = {}
      for i = 1, count - 1 do
        way[i] = corners:Get(i)
      end
    end
  end)
  return way
end

-- How far one gets in a direction without a bend.
function place.FindEnd(from, direction, length)
  return mesh:GetMoveEnd(from, direction, length)
end

return place
