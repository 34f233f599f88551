-- Health, what to do next, the chosen opponent, and the buttons of the game.
local effects = require 'world.effects'
local panels = require 'ui.panels'
local items = require 'data.items'

local hud = {}

local view, panel, close
local hero
local lines = {}
local slide = 0.3 -- seconds that a bar takes
local readingTime, cheerTime = 6, 3
local gold = Colour.New(1, 0.85, 0.45, 1)
local topLeft, topWidth = 344, 320 -- units: where the opponent has room at the top, between the hero and the bag
local gainTime, gainPause, gainAt = 1.6, 0.7, 0
local linear = 1 -- how a tween goes on
local filled, aroundCentre = 3, 4 -- how an image is drawn that shows a part of itself
local shade = Colour.New(0.16, 0.11, 0.14, 0.75)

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
    view.skill_rest.Kind, view.skill_rest.FillMethod, view.skill_rest.Colour = filled, aroundCentre, shade
    if hero then
      hud.ShowHero(hero)
    end
    for name, entry in pairs(lines) do
      hud.ShowLine(name, entry)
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

-- Of villagers the name over their heads says enough.
function hud.ShowTarget(actor)
  if not view then
    return
  end
  local isOpponent = actor ~= nil and actor.isMonster
  view.target:SetActive(isOpponent)
  if isOpponent then
    local width = view.rect.Rect.Width
    local hasRoom = width >= topLeft + topWidth + 116
    view.target:FindComponent('UiRect').AnchoredPosition = hasRoom
      and Vector2.New(math.max(0, topLeft + (topWidth - width) / 2), -20) or Vector2.New(0, -216)
    view.target_name.Text = actor.name
    setBar(view.target_health, actor)
    panel:SetSprite(view.target_face, 'icons', 'face_' .. actor.model)
  end
end

-- Lines that point to a place: 'task', what to do next, and 'way', what leads out of the scene. An entry has a text, and
-- perhaps a goal, a place in the scene.
function hud.ShowLine(name, entry)
  lines[name] = entry
  if view then
    view[name]:SetActive(entry ~= nil)
    local text = view[name .. '_text']
    text.Text = entry and entry.text or ''
    view[name .. '_shade']:FindComponent('UiRect').SizeDelta = Vector2.New(text.PreferredWidth + 60, 36)
  end
end

-- Arrows show the way from the hero to the goals, as one sees it on the screen.
function hud.PointFrom(position)
  for name, entry in pairs(view and lines or {}) do
    local arrow, goal = view[name .. '_arrow'], entry.goal
    arrow:SetActive(goal ~= nil)
    if goal then
      local angle = math.deg(math.atan2(goal.z - position.z, goal.x - position.x))
      arrow:FindComponent('UiRect').LocalEulerAngles = Vector3.New(0, 0, angle)
    end
  end
end

-- The skill needs so many seconds before it can be used again.
function hud.ShowRest(seconds)
  if view then
    local rest = view.skill_rest
    Tweening.Tweens.TweenManager.Kill(rest)
    rest.FillAmount = 1
    rest.SceneObject:SetActive(true)
    Tweening.Tweens.TweenUIShortcuts.FillAmount(rest, 0, seconds):OnComplete(function()
      rest.SceneObject:SetActive(false)
    end)
  end
end

-- Something is achieved.
function hud.Cheer(text, sound)
  if view then
    local cheer = view.cheer
    Tweening.Tweens.TweenManager.Kill(cheer)
    cheer.Text, cheer.Colour = text, gold
    Tweening.Tweens.TweenUIShortcuts.Fade(cheer, 0, 1):SetDelay(cheerTime)
  end
  effects.Sound(sound or 'done')
end

-- Shows a line for a while.
function hud.Say(text)
  if view then
    local news = view.news
    Tweening.Tweens.TweenManager.Kill(news)
    news.Text, news.Colour = text, Colour.New(1, 0.96, 0.88, 1)
    Tweening.Tweens.TweenUIShortcuts.Fade(news, 0, 1):SetDelay(readingTime)
  end
end

-- What the hero gets rises into the bag, one thing after the other.
function hud.ShowGain(item, count)
  local now = Engine.Time.Time
  gainAt = math.max(now, gainAt + gainPause)
  Tweening.Tweens.VirtualTween.DelayedCall(gainAt - now, function()
    if not view then
      return
    end
    local gain = Engine.EngineObject.Copy(view.gain, view.rect)
    local rect = gain:FindComponent('UiRect')
    rect:Find('count'):FindComponent('UILib.Text').Text = '+' .. count
    local icon = rect:Find('icon'):FindComponent('UILib.Image')
    icon.Colour = items[item].tint or Colour.New(1, 1, 1, 1)
    panel:SetSprite(icon, 'icons', items[item].icon)
    gain:SetActive(true)
    rect.AnchoredPosition = Vector2.New(rect.AnchoredPosition.x, rect.AnchoredPosition.y - 110)
    rect:MoveAnchoredY(rect.AnchoredPosition.y + 110, gainTime):SetEase(linear)
    Engine.EngineObject.Destroy(gain, gainTime)
    effects.Sound('coin')
  end)
end

return hud
