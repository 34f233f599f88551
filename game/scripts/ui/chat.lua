-- What people say, and a line to answer.
local panels = require 'ui.panels'

local chat = {}

local mostLines = 50

local lines = {}
local view, close

local function show()
  if view then
    view.lines.Text = table.concat(lines, '\n')
    view.view.VerticalNormalizedPosition = 0 -- the newest line lies at the bottom
  end
end

local function write()
  if view then
    view.entry:Activate()
  end
end

function chat.IsOpen()
  return close ~= nil
end

function chat.Add(name, text)
  lines[#lines + 1] = name .. ': ' .. text
  if #lines > mostLines then
    table.remove(lines, 1)
  end
  show()
end

function chat.Toggle(say)
  if close then
    close()
    view, close = nil, nil
    return
  end
  close = panels.Open('chat', 3, function(loaded)
    view = loaded
    panels.OnClick(view.close, chat.Toggle)
    local function send()
      if view.entry.Text:find('%S') then
        say(view.entry.Text)
        view.entry.Text = ''
      end
      Tweening.Tweens.VirtualTween.DelayedCall(0, write) -- once this entry has ended
    end
    panels.OnClick(view.send, send)
    panels.OnEnter(view.entry, send)
    write()
    show()
  end)
end

return chat
