-- The hero on a panel, turned by dragging. A second one stands there for him: whoever is shown leaves the scene.
local Actor = require 'world.actor'
local light = require 'world.light'

local portrait = {}

local heroKind = 0
local width, height, sight = 178, 286, 30 -- of the picture, and degrees from its lower to its upper edge
local eye = Vector3.New(0, 0.85, -3.6) -- on the side of the sun

local double, view

function portrait.Open(image, hero)
  portrait.Close()
  double = Actor.New { number = 0, kind = heroKind, model = hero.model, name = hero.name, x = 0, z = 0, health = 1, fullHealth = 1 }
  double:Show(function(body)
    view = ModelViewManager.Instance():Create(body, width, height, sight, false)
    view:BindRawImage(image, true)
    view:SetModelOffset(eye)
    view:SetCameraTransform(Vector3.New(0, 0, 0), Vector3.New(0, 0, 0), 50)
    body:SetEulerAngles(Vector3.New(0, 180, 0))
    view:PlayAnimation('idle', 2)
    light.Show(body)
  end)
end

function portrait.Close()
  light.Show(nil)
  if view then
    view:Remove()
  end
  if double then
    double:Hide()
  end
  double, view = nil, nil
end

return portrait
