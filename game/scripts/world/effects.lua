-- Effects from game/effect and sounds from game/sound.
local effects = {}

local once, lasting = 0, 3 -- how a scene's effect plays
local everything = 2 -- no detail left out

local function play(name, position, mode)
  local wish, effect = SceneEffectParams.New(), SceneEffectPool.Instance():Get()
  wish:Reset()
  wish.mEffectName, wish.mPosition, wish.mPlayMode, wish.mHideLevel = name, position, mode, everything
  effect:Play(wish)
  return effect
end

function effects.Play(name, position)
  play(name, position, once)
end

-- Goes on until effect:Release().
function effects.Begin(name, position)
  return play(name, position, lasting)
end

function effects.Sound(name)
  SoundManager.Instance():PlayEffect(name, false)
end

return effects
