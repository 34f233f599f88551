-- Health, the chosen opponent, and the buttons of the game.
local panels = require 'ui.panels'
local people = require 'data.people'

local hud = {}

local view, panel, close
local hero
local slide = 0.3 -- seconds that a bar takes
local readingTime = 6

local function setBar(bar, actor)
  Tweening.Tweens.TweenUIShortcuts.SliderValue(bar, actor.health / math.max(1, actor.fullHealth), slide)
end

-- Actions: functions by the names of the buttons.
function hud.Open(actions)
  if close then
    return
  end
  close = panels.Open('hud', 1, function(loaded, owner)
    view, panel = loaded, owner
    for name, action in pairs(actions) do
      panels.OnClick(view[name], action)
    end
    if hero then
      hud.ShowHero(hero)
    end
  end)
end

function hud.ShowHero(actor)
  hero = actor
  if view then
    view.own_name.Text = actor.name
    setBar(view.own_health, actor)
  end
end

function hud.ShowTarget(actor)
  if not view then
    return
  end
  view.target:SetActive(actor ~= nil)
  if actor then
    view.target_name.Text = actor.name
    view.target_health.SceneObject:SetActive(actor.fullHealth > 0)
    setBar(view.target_health, actor)
    panel:SetSprite(view.target_face, 'icons', people[actor.model].face)
  end
end

-- Shows what somebody says for a while.
function hud.Say(text)
  if view then
    local news = view.news
    Tweening.Tweens.TweenManager.Kill(news)
    news.Text, news.Colour = text, Colour.New(1, 0.96, 0.88, 1)
    Tweening.Tweens.TweenUIShortcuts.Fade(news, 0, 1):SetDelay(readingTime)
  end
end

-- A number that rises from where somebody was hit.
function hud.ShowDamage(position, damage)
  local eye = Engine.Camera.Main
  if not view or not eye then
    return
  end
  local point = eye:WorldToViewport(position + Vector3.New(0, 1.6, 0))
  local size = view.rect.Rect
  local number = Engine.EngineObject.Copy(view.damage, view.rect)
  local rect = number:FindComponent('UiRect')
  rect.AnchoredPosition = Vector2.New(point.x * size.Width, point.y * size.Height)
  number:FindComponent('UILib.Text').Text = tostring(damage)
  number:SetActive(true)
  rect:MoveAnchoredY(rect.AnchoredPosition.y + 60, 0.8)
  Engine.EngineObject.Destroy(number, 0.8)
end

return hud
