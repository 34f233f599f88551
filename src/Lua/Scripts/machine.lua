-- Runs first in every state: takes away what could end the process and builds the class tables.
-- What it needs it keeps in locals: scripts may replace every global.
local tools = ...
local guard, checkDepth = tools.guard, tools.checkDepth
local debug, error, load, rawset = debug, error, load, rawset
local setmetatable, tostring, type = setmetatable, tostring, type
local clock, concat, format, sub = os.clock, table.concat, string.format, string.sub
local sethook, getinfo, getmetatable = debug.sethook, debug.getinfo, debug.getmetatable
local interpret, isCompiling = jit.off, jit.status

-- Compiled code does not survive what a full memory refuses. The machine compiles again once there is room.
local on, mayCompile = jit.on, tools.mayCompile
local function compile(target, ...)
  if target ~= nil or mayCompile() then return on(target, ...) end
end
jit.on = compile

-- Releases from before 2025 make wrong code of ordinary loops. A version ends in the second of its release, an old or
-- home-made one in a small number or none.
local isSound = (tonumber(jit.version:match('%d+$')) or 0) > 1735689600
if not isSound then
  tools.neverCompile()
  interpret()
end

-- Hidden but kept: the compiler would open it again for a 64-bit literal, and the machine needs its tables to the end.
local ffi, bytecodeAt = require 'ffi', require('jit.util').funcbc
for _, name in ipairs { 'ffi', 'jit.profile', 'jit.util', 'string.buffer' } do
  package.loaded[name], package.preload[name] = nil, nil
end

newproxy = nil
for _, name in ipairs { 'debug', 'getregistry', 'getlocal', 'setlocal', 'getupvalue', 'setupvalue', 'upvaluejoin' } do
  debug[name] = nil -- they would open what this script closes
end

-- The library keeps the methods of files among their metamethods, where any file would show them all.
local files, methods = getmetatable(io.stdout), {}
for name, method in pairs(files) do
  if name:sub(1, 2) ~= '__' then methods[name] = method end
end
files.__index, files.__metatable = methods, false

-- The library's own functions, which a hook or an error handler meets on the stack, would lead past all this.
function debug.getinfo(first, ...)
  if type(first) == 'number' then first = first + 1 end
  local info = getinfo(first, ...)
  if info and info.func then
    local source = getinfo(info.func, 'S')
    if source.what == 'C' or source.source == '@machine.lua' then info.func = nil end
  end
  return info
end

-- A 64-bit literal has its metatable in common with the pointers below, a class its getters with compiled code.
local chains = setmetatable({}, { __mode = 'k' })
for _, name in ipairs { 'getmetatable', 'setmetatable' } do
  local original = debug[name]
  debug[name] = function(value, ...)
    local kind = type(value)
    if kind == 'userdata' or kind == 'cdata' or chains[value] then error('host objects keep their metatable', 2) end
    return original(value, ...)
  end
end

-- Library functions keep metatables and modules as their environment, and so do their objects.
for _, name in ipairs { 'getfenv', 'setfenv' } do
  local original = debug[name]
  debug[name] = function(value, ...)
    if type(value) ~= 'function' or getinfo(value, 'S').what == 'C' then error('only script functions show their environment', 2) end
    return original(value, ...)
  end
end

-- The machine forgets that a handler is running once that has called the host: one that fails would start over for ever.
local xpcall = xpcall
function _G.xpcall(body, handler, ...)
  if type(handler) ~= 'function' then return xpcall(body, handler, ...) end
  local isHandling = false
  return xpcall(body, function(reason)
    if isHandling then return reason end
    isHandling = true
    return handler(reason)
  end, ...)
end

string.gsub, _G.load = guard(string.gsub), guard(load)
string.gfind = string.gmatch
math.mod = math.fmod

local resume, wrap = coroutine.resume, coroutine.wrap
function coroutine.resume(...)
  checkDepth()
  return resume(...)
end
function coroutine.wrap(body)
  local run = wrap(body)
  return function(...)
    checkDepth()
    return run(...)
  end
end

-- Nobody may listen to the compiler: naming its events can walk off the stack. Code that goes on after a call into the
-- host is not compiled.
jit.opt.start('maxtrace=8000', 'maxmcode=32768', 'minstitch=1000000')
jit.opt, package.loaded['jit.opt'], jit.attach = nil, nil, nil

local runtime = { get = tools.get, set = tools.set, ffi = ffi, endCount = sethook, metatableOf = getmetatable }

-- The collector closes files and sockets on the stack of whatever allocates, and the process does not survive an error where
-- that ends. A coroutine has a stack of its own.
local pcall, yield = pcall, coroutine.yield
function runtime.guardFinaliser(class)
  local close = class.__gc
  class.__gc = wrap(function(object)
    while true do
      pcall(close, object)
      object = yield()
    end
  end)
end

runtime.guardFinaliser(files)

-- Scripts may leave files and sockets to the collector. It is asked again after many more, or a while.
local mayOpen, collectgarbage, opened, lastSearch = tools.mayOpen, collectgarbage, 0, -1
function runtime.mayOpen(most)
  most = most or 4000
  if not mayOpen(most) then
    if opened < 100 and clock() - lastSearch < 1 then return false end
    opened, lastSearch = 0, clock()
    collectgarbage()
    if not mayOpen(most) then return false end
  end
  opened = opened + 1
  return true
end

-- Compiled code reads numbers and vectors from the host without leaving it. NaN says: ask the getter, it knows all.
local readers, vectors = {}, {}
local readNumber = ffi.cast('double (*)(void *, void *)', tools.readNumber)
local readVector = ffi.cast('double (*)(void *, void *, float *)', tools.readVector)
local numbers = ffi.new('float[4]')

function runtime.addReader(getter, code, kind)
  if not isSound then return end
  code = ffi.cast('void *', code)
  readers[getter] = kind and function(self)
    local first = readVector(code, self, numbers)
    if first == first then return vectors[kind](first, numbers) end
  end or function(self)
    local number = readNumber(code, self)
    if number == number then return number end
  end
end

function runtime.setVector(name, fields, class)
  local values = { sub(fields, 1, 1) .. ' = first' }
  for i = 2, #fields do values[i] = format('%s = numbers[%d]', sub(fields, i, i), i - 1) end
  local source = 'local class, setmetatable = ... return function(first, numbers) return setmetatable({ %s }, class) end'
  vectors[name] = load(format(source, concat(values, ', ')))(class, setmetatable)
end

-- Variables stand in `get` and `set`, functions in the class table itself. A false entry hides what a base has there.
function runtime.newClass(name)
  local class, get, set = {}, {}, {}
  local meta = { __metatable = false }
  local chain = { __metatable = false, get = {}, set = {}, getters = get, setters = set }

  function meta.__index(self, key)
    local getter = get[key]
    if getter then
      local reader = readers[getter]
      if reader then
        local value = reader(self)
        if value then return value end
      end
      return getter(self)
    end
    return class[key]
  end

  local function refuse(key)
    local reason = get[key] and ' can only be read' or ' is no variable'
    error(name .. '.' .. tostring(key) .. reason, 3)
  end

  function meta.__tostring(self)
    return class.ToString(self) or 'nil'
  end

  function meta.__newindex(self, key, value)
    local setter = set[key]
    if not setter then refuse(key) end
    return setter(self, value) -- a tail call: errors name the script's line, not this one
  end

  function chain.__index(_, key)
    local getter = get[key]
    if getter then return getter(class) end
    local base = chain.base
    if base and key ~= 'New' then return base[key] end -- a base's constructor would make the base
  end

  function chain.__newindex(_, key, value)
    local setter = set[key]
    if setter then return setter(class, value) end
    if get[key] then refuse(key) end
    rawset(class, key, value)
  end

  setmetatable(get, chain.get)
  setmetatable(set, chain.set)
  chains[class] = chain
  return setmetatable(class, chain), get, set, meta
end

function runtime.derive(class, base)
  local chain, parent = chains[class], chains[base]
  chain.base = base
  chain.get.__index = parent.getters
  chain.set.__index = parent.setters
end

function runtime.addLoader(load)
  table.insert(package.loaders, 2, load)
end

-- Compiled code never asks whether it should end, so nothing is compiled meanwhile. Data has no use for text functions.
-- Once the time is up every further step fails, or a script that catches errors would go on.
local strings, resume = getmetatable(''), nil

function runtime.beginLimit(instructions, isData)
  local wasCompiling, methods = isCompiling(), strings.__index
  interpret()
  debug.sethook = nil
  if isData then strings.__index = nil end
  local function stop()
    sethook(stop, '', 1)
    error('the script does not end', 2)
  end
  sethook(stop, '', instructions)
  function resume()
    strings.__index, debug.sethook = methods, sethook
    if wasCompiling then compile() end
  end
end

function runtime.endLimit()
  resume()
end

-- What an indexed variable gives: object.Item[key], object.Item[key] = value, object.Item(row, column).
function runtime.bindIndexer(object, get, set)
  return setmetatable({}, {
    __metatable = false,
    __index = function(_, key) return get(object, key) end,
    __call = function(_, ...) return get(object, ...) end,
    __newindex = function(_, key, value)
      if not set then error('the elements can only be read', 2) end
      set(object, key, value)
    end,
  })
end

-- A compiler that keeps throwing its code away is far slower than none. This loop tells: its first instruction turns back
-- into the plain one.
local function canary()
  for _ = 1, 200 do end
end

local plain = {}
for place = 1, 10 do plain[place] = bytecodeAt(canary, place) end
canary()
local loop
for place, instruction in ipairs(plain) do
  if bytecodeAt(canary, place) ~= instruction then loop = place end
end

local flushes, since = 0, clock()
function runtime.watchCompiler()
  if not loop or bytecodeAt(canary, loop) ~= plain[loop] or not isCompiling() then return end
  canary()
  local now = clock()
  if now - since > 10 then flushes, since = 0, now end
  flushes = flushes + 1
  if flushes > 20 then interpret() end
end

return runtime
