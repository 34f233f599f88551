-- Waits only for real sockets: the library takes whatever number it is given for a place in memory.
local core, metatableOf, ipairs, error = ..., select(2, ...), ipairs, error
local classes = {}
for _, class in ipairs { select(3, ...) } do classes[class] = true end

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
