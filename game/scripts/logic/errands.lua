-- What to do next, and what one has got for it.
local bag = require 'ui.bag'
local hero = require 'logic.hero'
local hud = require 'ui.hud'
local items = require 'data.items'
local messages = require 'logic.messages'
local overhead = require 'ui.overhead'
local place = require 'world.place'
local server = require 'logic.server'

local errands = {}

local task = {} -- { text, goal }: a place, if it has one
local gate -- the place of the last sign
local owned -- how many of each item; nil before the server has told
local passed = {} -- scenes that the errand has led through: a second time it would go on for ever

-- How many things for collectors one has, and how many there are.
local function countFinds()
  local found, all = 0, 0
  for name, item in pairs(items) do
    if item.isFind then
      found, all = found + (owned and owned[name] and 1 or 0), all + 1
    end
  end
  return found, all
end

-- Whoever has done all tasks goes on collecting, until there is one of everything.
local function show()
  local found, all = countFinds()
  local finds = found < all and 'Beat monsters and collect what they leave: %d/%d' or 'Your collection is whole: %d/%d'
  hud.ShowLine('task', { text = task.text or finds:format(found, all), goal = task.goal })
end

local function goOn()
  if task.goal and not passed[place.name] then
    passed[place.name] = true
    hero.Visit(task.goal, task.text)
  end
end

-- Leads the hero to where the task is done, through a gate if need be.
function errands.GoOn()
  passed = {}
  goOn()
end

server.on[messages.Task] = function()
  local title, done, count, hasGoal, x, z = server.Read('s96CCCff')
  print(('To do: %s %d/%d'):format(title, done, count))
  if count > 0 and done == count then
    hud.Cheer('Done: ' .. title)
    return -- what comes next follows
  end
  task = {
    text = title ~= '' and (count > 1 and ('%s %d/%d'):format(title, done, count) or title) or nil,
    goal = hasGoal == 1 and place.Ground(x, z) or nil,
  }
  show()
  if hero.errand and hero.errand == task.text then
    goOn() -- behind a gate
  end
end

server.on[messages.Sign] = function()
  local text, x, z = server.Read('s48ff')
  gate = place.Ground(x, z)
  hud.ShowLine('way', { text = text, goal = gate })
  overhead.AddSign(text, gate)
end

-- Leads the hero out of the scene.
function errands.Leave()
  hero.Visit(gate)
end

server.on[messages.Bag] = function()
  local count = server.Read('C')
  local content, counts = {}, {}
  for i = 1, count do
    local name, number = server.Read('s16H')
    content[i], counts[name] = { name = name, count = number }, number
    local gain = owned and number - (owned[name] or 0) or 0
    if gain > 0 then
      hud.ShowGain(name, gain)
    end
  end
  local before = owned and countFinds()
  owned = counts
  local found, all = countFinds()
  if before and before < found and found == all then
    hud.Cheer('Your collection is whole!', 'whole')
  end
  bag.SetContent(content)
  show()
end

return errands
