-- Effects from game/effect and sounds from game/sound.
local effects = {}

local once, lasting = 0, 3 -- how a scene's effect plays
local everything = 2 -- no detail left out
local sources, source = 28, 0 -- of sounds

-- Each sound is recorded nearly as loud as fits: this leaves room for several at once.
SoundManager.Instance():SetMusicVolume(0.4)
SoundManager.Instance():SetEffectVolume(0.6)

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

-- Each takes the next source. Who names none shares four of them, and a fifth sound would not be heard.
function effects.Sound(name)
  source = (source + 1) % sources
  SoundManager.Instance():PlayEffect(name, false, source)
end

return effects
