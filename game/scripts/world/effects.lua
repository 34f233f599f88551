-- Effects from game/effect and sounds from game/sound.
local effects = {}

local once, untilReleased = 0, 2
local everything = 2 -- no detail left out

function effects.Play(name, position)
  local wish = SceneEffectParams.New()
  wish:Reset()
  wish.mEffectName, wish.mPosition, wish.mPlayMode, wish.mHideLevel = name, position, once, everything
  SceneEffectPool.Instance():Get():Play(wish)
end

-- Returns the effect; its owner moves it, and releases it with effect:Release().
function effects.Keep(name, position)
  local wish = SceneEffectParams.New()
  wish:Reset()
  wish.mEffectName, wish.mPosition, wish.mPlayMode, wish.mHideLevel = name, position, untilReleased, everything
  local effect = SceneEffectPool.Instance():Get()
  effect:Play(wish)
  return effect
end

function effects.Sound(name)
  SoundManager.Instance():PlayEffect(name, false)
end

return effects
