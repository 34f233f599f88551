-- Ten places and what one of them holds. The server says what the hero has.
local items = require 'data.items'
local panels = require 'ui.panels'

local bag = { content = {} } -- a list of { name, count }

local places = 10

local view, panel, close
local cells = {}
local chosen

local function part(cell, path, class)
  return cell.Transform:Find(path):FindComponent(class)
end

local function choose(entry)
  chosen = entry
  view.info.Text = entry and items[entry.name].text or ''
  view.use.SceneObject:SetActive(entry ~= nil and items[entry.name].canUse == true)
end

local function fill()
  local isStillThere = false
  for i, cell in ipairs(cells) do
    local entry = bag.content[i]
    cell.Transform:Find('icon').SceneObject:SetActive(entry ~= nil)
    part(cell, 'count', 'UILib.Text').Text = entry and tostring(entry.count) or ''
    if entry then
      panel:SetSprite(part(cell, 'icon', 'UILib.Image'), 'icons', entry.name)
      isStillThere = isStillThere or chosen ~= nil and chosen.name == entry.name
    end
  end
  if not isStillThere then
    choose(nil)
  end
end

function bag.SetContent(content)
  bag.content = content
  if view then
    fill()
  end
end

function bag.Toggle(use)
  if close then
    close()
    view, close, cells, chosen = nil, nil, {}, nil
    return
  end
  close = panels.Open('bag', 3, function(loaded, owner)
    view, panel = loaded, owner
    for i = 1, places do
      local cell = Engine.EngineObject.Copy(view.cell, view.cells.Transform)
      cell:SetActive(true)
      cells[i] = cell
      panels.OnClick(cell, function() choose(bag.content[i]) end)
    end
    panels.OnClick(view.close, bag.Toggle)
    panels.OnClick(view.use, function() use(chosen.name) end)
    fill()
  end)
end

return bag
