-- Each round runs some of these, alone or inside each other. Only `kept` outlives them, until the round ends.
local random, core = math.random, require 'socket.core'
local kept = {}

local function keep(value)
  kept[random(40)] = value
  return value
end

local steps
local function any(depth)
  return steps[random(#steps)](depth + 1)
end

local function inner(depth)
  if depth < 6 then return any(depth) end
end

steps = {
  function(depth)
    local sample = Sample.New('s' .. depth, depth)
    for i = 1, random(300) do
      sample.Size = sample.Size + i
      sample.Place = sample.Place + Vector3.New(i, 0, 1)
    end
    keep(sample:AddChild('child'))
    return sample:Join(',', 1, 'a', sample)
  end,
  function(depth)
    local sample = keep(Sample.New())
    sample.Handler = function(number) return inner(depth) and 'done' .. number or 'none' end
    return sample:CallHandler(depth)
  end,
  function(depth)
    local sample = keep(Sample.New())
    local function listen() inner(depth) end
    sample.Changed = sample.Changed + listen
    sample:RaiseChanged(true)
    if random(2) == 1 then sample.Changed = sample.Changed - listen end
  end,
  function(depth) return call(function(...) inner(depth) return ... end, depth, 'text', {}) end,
  function(depth) return call(inner, depth) end,
  function() Sample.New():Fail('on purpose') end,
  function(depth) return select('#', pcall(inner, depth)) end,
  function(depth) return xpcall(function() inner(depth) error({}) end, function(reason) inner(depth) return reason end) end,
  function() error(random(2) == 1 and 'text' or { 'table' }) end,
  function(depth)
    local body = coroutine.wrap(function(...)
      for i = 1, random(5) do coroutine.yield(i, inner(depth)) end
      return inner(depth)
    end)
    keep(body)
    for _ = 1, random(4) do body(depth) end
  end,
  function(depth) return coroutine.resume(coroutine.create(inner), depth) end,
  function() return os.time() end,
  function(depth)
    local list = {}
    for i = 1, random(3000) do list[i] = { a = i, b = { depth } } end
    table.sort(list, function(a, b) return a.a > b.a end)
    return keep(list)
  end,
  function()
    local text = 'x'
    for i = 1, random(2000) do text = #text < 5000 and text .. i or 'y' end
    return keep(text:gsub('%d', function(digit) return digit + 1 end))
  end,
  function()
    local list = {}
    for i = 1, random(20) == 1 and 1e7 or 10 do list[i] = { i } end
  end,
  function()
    local function dive() return Sample.New().Size + dive() end
    return dive()
  end,
  function(depth)
    local function dive() return 1 + call(dive) end
    return random(10) == 1 and dive() or depth
  end,
  function() collectgarbage(random(20) == 1 and 'collect' or 'step', random(100)) end,
  function() if random(10) == 1 then collectHost(random(0, 1)) end end,
  function() keep(Host.Array.New(Sample.BoundType(), random(100))) end,
  function() keep(random(2) == 1 and io.open(own) or core.tcp()) end,
}

return function(seed)
  kept = {}
  math.randomseed(seed)
  for _ = 1, 100 do pcall(any, 0) end
  kept = {}
end
