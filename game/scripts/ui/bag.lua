-- Places in rows of five, and what one of them holds. The server says what the hero has.
local effects = require 'world.effects'
local items = require 'data.items'
local panels = require 'ui.panels'
local portrait = require 'ui.portrait'

local bag = { content = {} } -- a list of { name, count }

local places = 255 -- the server can name so many
local white = Colour.New(1, 1, 1, 1)

local view, panel, list, close
local hero, chosen

local function part(cell, path, class)
  return cell.Transform:Find(path):FindComponent(class)
end

local function mark(cell, entry)
  cell.Transform:Find('mark').SceneObject:SetActive(entry ~= nil and chosen ~= nil and entry.name == chosen.name)
end

local function choose(entry)
  chosen = entry
  view.info.Text = entry and items[entry.name].text or ''
  view.use.SceneObject:SetActive(entry ~= nil and items[entry.name].canUse == true)
end

local function fill(cell, index)
  local entry = bag.content[index + 1]
  cell.Transform:Find('icon').SceneObject:SetActive(entry ~= nil)
  mark(cell, entry)
  part(cell, 'count', 'UILib.Text').Text = entry and tostring(entry.count) or ''
  if entry then
    local item, icon = items[entry.name], part(cell, 'icon', 'UILib.Image')
    icon.Colour = item.tint or white
    panel:SetSprite(icon, 'icons', item.icon)
  end
end

local function makeList()
  list = view.cells.SceneObject:AddComponent(UI.UIVirtualList.BoundType())
  list.scrollRect, list.content, list.goItemPrefab = view.cells, view.cells.Content, view.cell
  list.arrangement, list.maxPerLine, list.displayLine = 1, 5, 3
  list.cellWidth, list.cellHeight, list.cellWidthSpace, list.cellHeightSpace = 84, 84, 8, 8
  list.onInitializeItem = fill
  list.onClickItem = function(index)
    effects.Sound('click')
    choose(bag.content[index + 1])
    list:RefreshAll()
  end
  list:Init(places)
end

-- What can be used comes first, finds last.
local function rank(entry)
  local item = items[entry.name]
  return (item.canUse and '1' or item.tint and '3' or '2') .. entry.name
end

-- The thing that was chosen stays so; without it the first one is.
local function show()
  local next = bag.content[1]
  for _, entry in ipairs(bag.content) do
    if chosen and chosen.name == entry.name then
      next = entry
    end
  end
  choose(next)
  list:RefreshAll()
end

function bag.SetContent(content)
  table.sort(content, function(a, b) return rank(a) < rank(b) end)
  bag.content = content
  if view then
    show()
  end
end

function bag.IsOpen()
  return close ~= nil
end

local function showHero()
  if view and hero then
    portrait.Open(view.hero, hero)
  end
end

-- The bag may be open before the hero is there.
function bag.SetHero(actor)
  hero = actor
  showHero()
end

-- Calls use(item) for what the player uses.
function bag.Toggle(use)
  if close then
    portrait.Close()
    close()
    view, list, close, chosen = nil, nil, nil, nil
    return
  end
  close = panels.Open('bag', 3, function(loaded, owner)
    view, panel = loaded, owner
    panels.OnClick(view.close, bag.Toggle)
    panels.OnClick(view.use, function() use(chosen.name) end)
    makeList()
    show()
    showHero()
  end)
end

return bag
