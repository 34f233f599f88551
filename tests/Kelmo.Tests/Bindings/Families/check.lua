function equal(expected, actual)
  if expected ~= actual then error(('expected %s, got %s'):format(tostring(expected), tostring(actual)), 2) end
end

function near(expected, actual)
  if type(expected) == 'table' then
    for field, value in pairs(expected) do
      if math.abs(value - actual[field]) > 1e-4 then
        error(('expected %s, got %s'):format(tostring(expected), tostring(actual)), 2)
      end
    end
  elseif math.abs(expected - actual) > 1e-4 then
    error(('expected %s, got %s'):format(expected, actual), 2)
  end
end

-- Calls must end in an error that contains the text.
function fails(text, run, ...)
  local ok, message = pcall(run, ...)
  if ok then error('no error, but expected: ' .. text, 2) end
  if not tostring(message):find(text, 1, true) then error('expected: ' .. text .. ', got: ' .. tostring(message), 2) end
end

-- Each row: the variable, what is written, what is read back.
function stored(object, rows)
  for _, row in ipairs(rows) do
    local name, written, read = row[1], row[2], row[3]
    if read == nil then read = written end
    object[name] = written
    if object[name] ~= read then
      error(('%s: expected %s, got %s'):format(name, tostring(read), tostring(object[name])), 2)
    end
  end
end

function pixel(target, x, y)
  local before = Engine.RenderTexture.Active
  Engine.RenderTexture.Active = target
  local read = Engine.Texture2D.New(1, 1)
  read:ReadPixels(Engine.Rect.New(x, y, 1, 1), 0, 0)
  Engine.RenderTexture.Active = before
  return read:GetPixel(0, 0)
end

-- An object with a rectangle and one component, which is returned.
function part(class, parent)
  local made = Engine.SceneObject.New('part', Engine.UiRect.BoundType())
  if parent then made.Transform:SetParent(parent.Transform, false) end
  return class and made:AddComponent(class.BoundType()) or made.Transform
end
