-- Opens the panels that lie in game/ui/view/main.
local effects = require 'world.effects'

local panels = {}

-- A narrow window shows fewer units instead of tiny buttons: in each direction there are at least so many.
UI.UIRoot.Instance:GetCanvasScaler().ReferenceResolution = Vector2.New(720, 720)

-- Calls ready(view, panel): view has the objects that are bound in the file, by name. The result closes the panel, also
-- while it is still being loaded: it then never shows.
function panels.Open(name, layer, ready)
  local root = UI.UIRoot.Instance
  local isClosed = false
  local panel = { isLayered = true, isResident = false, isCached = false, viewPath = 'main/' .. name, viewTable = {} }

  function panel.OnLoaded()
    if isClosed then
      root:ClosePanel(panel.panel)
      return
    end
    root:SetLayerInfo(panel.panel, layer)
    UI.UISceneObjectUtil.SetParent(panel.viewObject, root:GetLayerObject(layer))
    root:BindPanelView(panel.panel)
    panel.viewObject:SetActive(true)
    panel.panel:Show()
    ready(panel.viewTable, panel.panel)
  end

  root:OpenPanel(panel)
  effects.Sound('open')
  return function()
    isClosed = true
    if panel.panel then
      root:ClosePanel(panel.panel)
    end
    effects.Sound('close')
  end
end

function panels.OnClick(button, call)
  UI.ClickLuaListener.Get(button).onClick = function()
    effects.Sound('click')
    call()
  end
end

-- Calls when the enter key ends what the player writes.
function panels.OnEnter(entry, call)
  UI.InputFieldLuaListener.Get(entry).onEndEdit = function()
    if Engine.Input.WasButtonPressed('Submit') then
      call()
    end
  end
end

return panels
