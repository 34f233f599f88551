-- Runs after machine.lua. Scripts start nothing, run no bytecode, and reach only the files that the host finds for them.
-- What is needed stands in locals: scripts may replace every global.
local findFile, mayOpen = ...
local error, type = error, type

for owner, functions in pairs {
  [os] = { exit = 'end the process', execute = 'start programs', tmpname = 'write outside the storage folder' },
  [io] = { popen = 'start programs', tmpfile = 'write outside the storage folder' },
} do
  for name, deed in pairs(functions) do
    owner[name] = function() error('scripts cannot ' .. deed, 2) end
  end
end

package.loadlib = nil
package.cpath = ''

local load, loadfile = load, loadfile
function _G.load(chunk, name, _, environment)
  return load(chunk, name, 't', environment)
end
loadstring = _G.load
function _G.loadfile(name, _, environment)
  local file, refusal = findFile(name, false)
  if not file then return nil, refusal end
  return loadfile(file, 't', environment)
end
function dofile(name)
  local chunk, message = _G.loadfile(name)
  if not chunk then error(message, 0) end
  return chunk()
end

local open, lines, remove, rename = io.open, io.lines, os.remove, os.rename
function io.open(name, mode)
  local file, refusal = findFile(name, mode ~= nil and mode ~= 'r' and mode ~= 'rb')
  if not file then return nil, refusal end
  if not mayOpen() then return nil, name .. ': too many open files' end
  return open(file, mode)
end

function io.lines(name, ...)
  if name and not mayOpen() then error(name .. ': too many open files', 2) end
  return lines(name and (findFile(name, false) or error(name .. ': scripts cannot read it', 2)), ...)
end

for name, forWriting in pairs { input = false, output = true } do
  local choose = io[name]
  io[name] = function(file)
    if file == nil or type(file) == 'userdata' then return choose(file) end
    return choose(mayOpen() and findFile(file, forWriting) or error(file .. ': scripts cannot open it', 2))
  end
end

function os.remove(name)
  local file, refusal = findFile(name, true)
  if not file then return nil, refusal end
  return remove(file)
end

function os.rename(old, new)
  local from, refusal = findFile(old, true)
  local to, second = findFile(new, true)
  if not from or not to then return nil, refusal or second end
  return rename(from, to)
end

function package.searchpath(module, places, separator, replacement)
  local path, tried = module:gsub('%' .. (separator or '.'), replacement or '/'), {}
  for template in places:gmatch('[^;]+') do
    local name = template:gsub('%?', (path:gsub('%%', '%%%%')))
    local file = io.open(name, 'r')
    if file then
      file:close()
      return name
    end
    tried[#tried + 1] = "\n\tno file '" .. name .. "'"
  end
  return nil, table.concat(tried)
end

package.loaders[4], package.loaders[3] = nil, nil
package.loaders[2] = function(module)
  local name, tried = package.searchpath(module, package.path)
  if not name then return tried end
  local chunk, message = _G.loadfile(name)
  if not chunk then error(message, 0) end
  return chunk
end
