local panels = require 'ui.panels'

local login = {}

local view, close, offered

function login.Open(name, start, message)
  offered = name
  close = panels.Open('login', 4, function(loaded)
    view = loaded
    view.name.Text, view.message.Text = name, message or ''
    local function enter()
      if view.name.Text:find('%S') then
        login.Say('One moment')
        start(view.name.Text)
      else
        login.Say('A name, please')
      end
    end
    panels.OnClick(view.start, enter)
    panels.OnEnter(view.name, enter)
  end)
end

-- Whatever is clicked, the keys write the name: there is nothing else to write. They replace the one that was offered, and
-- go on with the player's own.
function login.Update()
  if view and not view.name.IsFocused then
    view.name:Activate()
    if view.name.Text ~= offered then
      view.name:MoveToEnd(false)
    end
  end
end

function login.Say(text)
  if view then
    view.message.Text = text
  end
end

function login.Close()
  if close then
    close()
    view, close = nil, nil
  end
end

return login
