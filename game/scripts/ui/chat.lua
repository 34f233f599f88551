-- What people say, and a line to answer.
local panels = require 'ui.panels'

local chat = {}

local mostLines = 50

local gold, cream, brown = Colour.New(1, 0.85, 0.45, 1), Colour.New(1, 0.96, 0.88, 1), Colour.New(0.2, 0.13, 0.1, 1)

local lines = {} -- a list of { name, text }
local view, page, close
local isOld = false -- whether the page lacks some

local function add(text, colour, isName, call)
  page:AddText(
    colour, text, 18, isName, false, isName, false, true, false, cream, 0, brown, 1, -1, cream, cream, nil, call)
end

local function show()
  isOld = false
  for i, line in ipairs(lines) do
    if i > 1 then
      page:AddNewline()
    end
    add(line.name, gold, true, function()
      view.entry.Text = line.name .. ', '
      view.entry:Activate()
      view.entry:MoveToEnd(false)
    end)
    add(': ' .. line.text, cream, false)
  end
  page:Build()
  view.view.VerticalNormalizedPosition = 0 -- the newest line lies at the bottom
end

-- Whoever has scrolled up reads in peace: new lines come when he is back at the end.
local function update()
  if not view or not isOld then
    return
  end
  local content = view.view.Content
  if content.Rect.Height - content.AnchoredPosition.y < view.view.Transform.Rect.Height + 20 then
    show()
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

-- Then the keys belong to the text.
function chat.IsWriting()
  return view ~= nil and view.entry.IsFocused
end

function chat.Add(name, text)
  lines[#lines + 1] = { name = name, text = text }
  if #lines > mostLines then
    table.remove(lines, 1)
  end
  if not isOld then
    isOld = true
    Tweening.Tweens.VirtualTween.DelayedCall(0, update) -- once a frame, however many talk
  end
end

function chat.Toggle(say)
  if close then
    close()
    view, page, close = nil, nil, nil
    return
  end
  close = panels.Open('chat', 3, function(loaded)
    view, page = loaded, loaded.lines:AddComponent(UI.UIRichText.BoundType())
    page.globalRaycastTarget = true -- whoever drags a line scrolls them all
    view.view.onMoveCallback = update
    panels.OnClick(view.close, chat.Toggle)
    local function send()
      if view.entry.Text:find('%S') then
        say(view.entry.Text)
        view.entry.Text = ''
        view.view.VerticalNormalizedPosition = 0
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
