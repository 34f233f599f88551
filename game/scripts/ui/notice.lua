-- A line in the middle of the screen, with a bar for what takes long, and a curtain for a scene that is not to be seen yet.
local panels = require 'ui.panels'

local notice = {}

local view, close
local text, part
local hasCurtain = false

local function fill()
  if view then
    view.text.Text = text
    view.curtain:SetActive(hasCurtain)
    view.bar.Value = part or 0
    view.bar.SceneObject:SetActive(part ~= nil)
  end
end

-- Without a part, from 0 to 1, there is no bar. A curtain stays until the notice is hidden.
function notice.Show(newText, newPart, newCurtain)
  text, part, hasCurtain = newText, newPart, hasCurtain or newCurtain == true
  if not close then
    close = panels.Open('notice', 8, function(loaded)
      view = loaded
      fill()
    end)
  end
  fill()
end

function notice.Hide()
  hasCurtain = false
  if close then
    close()
    view, close = nil, nil
  end
end

return notice
