-- A line in the middle of the screen, with a bar for what takes long.
local panels = require 'ui.panels'

local notice = {}

local view, close
local text, part

local function fill()
  if view then
    view.text.Text = text
    view.bar.Value = part or 0
    view.bar.SceneObject:SetActive(part ~= nil)
  end
end

-- Without a part, from 0 to 1, there is no bar.
function notice.Show(newText, newPart)
  text, part = newText, newPart
  if not close then
    close = panels.Open('notice', 8, function(loaded)
      view = loaded
      fill()
    end)
  end
  fill()
end

function notice.Hide()
  if close then
    close()
    view, close = nil, nil
  end
end

return notice
