-- Calls every member with whatever comes to hand. Errors are fine; whatever ends, hangs or grows without end is not.
local classes, seed, seconds, trace = ...
local random = math.random
math.randomseed(seed)

local function pick(list) return list[random(#list)] end

local numbers = { 0, 1, -1, 2, 3, 0.5, 7.9, 31, 32, 64, 300, 1e5, 2 ^ 31, -2 ^ 31, 1e10, -1e10, 1e300, 1 / 0, -1 / 0, 0 / 0 }
local small = { 0, 1, 2, 0.5, -1, 10 }
local texts = { '', 'x', '12', 'Enabled', 'Camera', 'LocalPosition.x', 'a\0b', ('x'):rep(5000), '%n', '\255\254', '../x', '_Texture' }

local function number() return random(3) == 1 and pick(numbers) or pick(small) end
local function vector() return Vector3.New(number(), number(), number()) end

local pool, places = {}, 0
local function keep(value)
  if type(value) ~= 'userdata' then return end
  places = places < 300 and places + 1 or places
  pool[places < 300 and places or random(places)] = value
end

local makers = {
  function() return nil end,
  function() return random(2) == 1 end,
  number, number, number,
  function() return pick(texts) end,
  function() return Vector2.New(number(), number()) end,
  vector, vector,
  function() return Vector4.New(number(), number(), number(), number()) end,
  function() return Quaternion.New(number(), number(), number(), number()) end,
  function() return Colour.New(number(), number(), number(), number()) end,
  function() return Ray.New(vector(), vector()) end,
  function() return Bounds.New(vector(), vector()) end,
  function() return Plane.New(vector(), number()) end,
  function() return {} end,
  function() return { number(), number() } end,
  function() return { vector(), vector(), vector() } end,
  function() return { pick(texts), pick(texts) } end,
  function() return { pool[random(300)] } end,
  function() return function(...) return ... end end,
  function() return function() error('no') end end,
  function() return coroutine.create(function() end) end,
  function() return pick(classes).table.BoundType() end,
  function() return Host.List.New(Host.Type.Of(pick { 'Vector3', 'Single', 'String', 'Colour', 'RayHit' })) end,
  function() return Host.Array.New(Host.Type.Of(pick { 'Vector3', 'Single', 'RayHit' }), random(5)) end,
}
for _ = 1, 12 do makers[#makers + 1] = function() return pool[random(300)] end end

-- An object for a class: made, put on a scene object, or found in the pool.
local function instance(class)
  if class.known and random(4) > 1 then return class.known end
  local made
  if class.table.New then
    local ok, value = pcall(class.table.New)
    made = ok and value
  end
  local holder = Engine.SceneObject.New('holder')
  local ok, value = pcall(holder.AddComponent, holder, class.table.BoundType())
  if ok and value then made = value else Engine.SceneObject.DestroyNow(holder) end
  if made then
    class.known = made
    keep(made)
  end
  return made or pool[random(300)]
end

-- What an error says about an argument is tried the next time.
local byName = {
  number = number, string = function() return pick(texts) end, boolean = function() return random(2) == 1 end,
  ['function'] = function() return function() return number() end end, table = function() return {} end,
  Vector2 = makers[7], Vector3 = vector, Vector4 = makers[10], Quaternion = makers[11], Colour = makers[12],
  Type = function() return pick(classes).table.BoundType() end,
}
for _, class in ipairs(classes) do
  byName[class.name] = byName[class.name] or function() return instance(class) end
end

local arguments = {}
local function call(class)
  local member = pick(class.functions)
  local name, hints = member.name, member.hints
  local given = random(8) > 1 and member.counts and pick(member.counts) or random(0, 7)
  for i = 1, given do arguments[i] = (random(8) > 1 and hints[i] or pick(makers))() end
  if not member.isStatic and random(8) > 1 then arguments[1] = instance(class) end
  if trace then trace(class.name .. '.' .. name, unpack(arguments, 1, given)) end
  local results = { pcall(class.table[name], unpack(arguments, 1, given)) }
  if results[1] then
    for i = 2, #results do keep(results[i]) end
  else
    local slot, wanted = tostring(results[2]):match('argument (%d+): (%w+) expected')
    if slot then hints[tonumber(slot)] = byName[wanted] end
  end
end

local function access(class)
  local name = pick(class.variables)
  local target = random(3) == 1 and class.table or instance(class)
  if trace then trace(class.name .. '.' .. name) end
  local ok, value = pcall(function() return target[name] end)
  if ok then keep(value) end
  if random(2) == 1 then value = pick(makers)() end
  if trace then trace(class.name .. '.' .. name .. ' =', value) end
  pcall(function() target[name] = value end)
end

-- A busy machine gets more time.
local calls, ends = 0, os.time() + seconds
while os.time() < ends or calls < 1000 do
  for _ = 1, 50 do
    local class = pick(classes)
    if #class.variables > 0 and random(2) == 1 then access(class) else call(class) end
    calls = calls + 1
  end
  if trace then trace 'step' end
  step(1)
  if random(20) == 1 then
    restart()
    pool, places = {}, 0
    for _, class in ipairs(classes) do class.known = nil end
  end
end
