-- A line in the middle of the screen, with a bar for what takes long.
local panels = require 'ui.panels'

local notice = {}

local view, close

function notice.Show(text, part)
  if not close then
    close = panels.Open('notice', 8, function(loaded) view = loaded end)
  end
  if view then
    view.text.Text = text
    view.bar.Value = part or 0
    view.bar.SceneObject:SetActive(part ~= nil)
  end
end

function notice.Hide()
  if close then
    close()
    view, close = nil, nil
  end
end

return notice
