local panels = require 'ui.panels'

local login = {}

local view, close

function login.Open(name, start, message)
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

-- Whatever is clicked, the keys write the name: there is nothing else to write.
function login.Update()
  if view then
    view.name:Activate()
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
