-- The scene that the hero is in. Scenes lie in game/scene: one unit is a metre, x runs east, z north. Walkable cells are
-- counted from the north, so a cell's y is -z.
local place = { name = nil, isChanging = false }

local switch = TerrainHelper.Instance()
local paths = NavigationManager.Instance()
local mesh = NavMeshNavigator.Instance()

-- There people walk on the ground as it lies, over the brook too; elsewhere from cell to cell. The host knows both.
local walksOnMesh = { glade = true }

-- A switch that has failed, as without a network, is begun again after a while.
local secondsBetweenTries = 5
local pause, again = 0, nil

-- Changes the scene and calls done when it stands. show(part, text) hears how far it is, from 0 to 1.
function place.Enter(name, done, show)
  show = show or function() end
  place.name, place.isChanging, again = nil, true, nil

  -- Called when the host knows the scene. It goes on once it has been told which files the scene needs.
  local function fetch()
    for _, path in ipairs { switch:FormatSceneBundlePath(name), switch:FormatConfigBundlePath(name) } do
      switch:AddSceneResource(path)
    end
    switch:DownloadSceneResources(nil)
  end

  local function progress(stage, part)
    if stage == 'Downloading' then
      show(part, 'Downloading')
    elseif stage == 'FinishSceneLoad' then
      place.name, place.isChanging = name, false
      switch:EndSceneChange()
      done()
    end
  end

  local function tip(stage)
    if stage == 'DownloadFailed' then
      show(0, 'The way cannot be downloaded yet')
      pause, again = secondsBetweenTries, function() place.Enter(name, done, show) end
    end
  end

  switch:ChangeSceneSimple(name, name, Vector3.New(0, 0, 0), nil, fetch, progress, tip)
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

-- Whoever has cut a corner may stand in a blocked cell: the way then begins in a free one beside it.
local function freePoint(point)
  for _, dx in ipairs { 0, -1, 1 } do
    for _, dy in ipairs { 0, -1, 1 } do
      local beside = Vector2.New(point.x + dx, point.y + dy)
      if not paths:IsPointBlocked(beside) then
        return beside
      end
    end
  end
  return point
end

-- Ends as near to the goal as one can get.
local function findWayOnMesh(from, to)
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

-- The corners of a way around obstacles, the start left out; nil when there is none.
function place.FindWay(from, to)
  if walksOnMesh[place.name] then
    return findWayOnMesh(from, to)
  end
  local start, goal = freePoint(Vector2.New(from.x, -from.z)), Vector2.New(to.x, -to.z)
  if paths:IsPointBlocked(goal) then
    return nil
  end
  if paths:CanWalkStraight(start, goal) then
    return { to }
  end
  if not paths:FindGridPath(start, goal, 0) then
    return nil
  end

  -- The path finder answers cell by cell, the goal first. Only cells where the way must bend are kept.
  local cells, count = paths:GetPathPoints()
  local way, corner, last = {}, start, nil
  for i = count - 2, 0, -1 do
    local cell = cells:Get(i)
    local middle = Vector2.New(cell.x + 0.5, cell.y + 0.5)
    if last and not paths:CanWalkStraight(corner, middle) then
      way[#way + 1] = Vector3.New(last.x, 0, -last.y)
      corner = last
    end
    last = middle
  end
  way[#way + 1] = to
  return way
end

return place
