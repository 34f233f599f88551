-- The library trusts its scripts. Some of what it does would end the process.
local core, metatableOf, mayOpen, guardFinaliser = ...
local ipairs, error = ipairs, error
local classes = {}
local mostSockets = 1000 -- those with numbers above 1023 cannot be waited for

local function limited(make)
  return function(...)
    if not mayOpen(mostSockets) then return nil, 'too many open files' end
    return make(...)
  end
end

for _, name in ipairs { 'tcp', 'tcp4', 'tcp6', 'udp', 'udp4', 'udp6', 'connect' } do
  core[name] = limited(core[name])
end

for _, class in ipairs { select(5, ...) } do
  classes[class] = true
  guardFinaliser(class)
  if class.__index.accept then class.__index.accept = limited(class.__index.accept) end
end

-- A socket is waited for by its number, a place in memory. Other values could give any.
local function checked(list)
  if list == nil then return end
  local sockets = {}
  for i, socket in ipairs(list) do
    if not classes[metatableOf(socket)] then error('element ' .. i .. ' is no socket', 3) end
    sockets[i] = socket
  end
  return sockets
end

local wait = core.select
function core.select(readable, writable, timeout)
  return wait(checked(readable), checked(writable), timeout)
end

package.preload['socket.core'] = function() return core end
