-- What the host itself asks of the scripts' world.
Host = Host or {}
Host.Print = Host.Print or { on = 'true' }

-- Forgets a module, so that the next request loads it again.
function Host.UnloadModule(name)
  package.loaded[name] = nil
end

function Host.StackText(text)
  return debug.traceback(text, 2)
end

-- Runs before the objects that scripts hold are listed: what is garbage already should not appear.
function Host.BeforeObjectDump()
  collectgarbage()
  collectgarbage()
end
