-- Value types are plain tables: the compiler keeps their arithmetic in registers. Names of their fields are shared with
-- the host, which reads and writes them directly.

-- Writes the code of one type: in a line, $ stands for every field in turn.
local function define(name, fields, lines)
  local function expand(line)
    return (line:gsub('%[(.-)%]([^%[%]]?)', function(part, separator)
      local parts = {}
      for field in fields:gmatch('%S+') do parts[#parts + 1] = (part:gsub('%$', field)) end
      return table.concat(parts, separator == ';' and ' and ' or separator .. ' ')
    end))
  end
  local class = {}
  class.__index = class
  local source = 'local class, setmetatable = ...\n' .. expand(lines)
  assert(loadstring(source, '=' .. name))(class, setmetatable)
  _G[name] = class
  return class
end

local fields = [=[
local function new([$],) return setmetatable({ [$ = $], }, class) end
class.New = new
function class.__eq(a, b) return [a.$ == b.$]; end
]=]

local arithmetic = fields .. [=[
function class.New([$],) return new([$ or 0],) end
function class.__add(a, b) return new([a.$ + b.$],) end
function class.__sub(a, b) return new([a.$ - b.$],) end
function class.__unm(a) return new([-a.$],) end
function class.__mul(a, b)
  if type(a) == 'number' then return new([a * b.$],) end
  if type(b) == 'number' then return new([a.$ * b],) end
  return new([a.$ * b.$],)
end
function class.__div(a, b) return new([a.$ / b],) end
function class.Lerp(a, b, t) return new([a.$ + (b.$ - a.$) * t],) end
]=]

local geometry = arithmetic .. [=[
function class.Dot(a, b) return [a.$ * b.$]+ end
function class.Length(a) return math.sqrt([a.$ * a.$]+) end
function class.Distance(a, b) return (a - b):Length() end
function class.Normalized(a)
  local length = a:Length()
  return length > 0 and a / length or a
end
]=]

define('Vector2', 'x y', geometry)
define('Vector4', 'x y z w', geometry)
define('Colour', 'r g b a', arithmetic)
define('Ray', 'origin direction', fields)
define('Bounds', 'centre size', fields)
define('Plane', 'normal distance', fields)
define('RayHit', 'collider distance normal point body transform', fields)
define('Touch', 'id position rawPosition delta time taps phase', fields)
define('LayerMask', 'value', fields)

local Vector3 = define('Vector3', 'x y z', geometry)

function Vector3.Cross(a, b)
  return Vector3.New(a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x)
end

local Quaternion = define('Quaternion', 'x y z w', fields)

function Quaternion.Identity()
  return Quaternion.New(0, 0, 0, 1)
end

-- A rotation times a rotation, or times a vector.
function Quaternion.__mul(a, b)
  if b.w then
    return Quaternion.New(
      a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
      a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
      a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x,
      a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z)
  end
  local axis = Vector3.New(a.x, a.y, a.z)
  local twice = Vector3.Cross(axis, b) * 2
  return b + twice * a.w + Vector3.Cross(axis, twice)
end

for name, order in pairs {
  Vector2 = 'x y', Vector3 = 'x y z', Vector4 = 'x y z w', Quaternion = 'x y z w', Colour = 'r g b a',
} do
  _G[name].__tostring = function(value)
    local parts = {}
    for field in order:gmatch('%S') do parts[#parts + 1] = tostring(value[field]) end
    return '(' .. table.concat(parts, ', ') .. ')'
  end
end
