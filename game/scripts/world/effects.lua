-- Effects from game/effect and sounds from game/sound.
local effects = {}

local once = 0 -- how a scene's effect plays
local untilRemoved, follow = 1, 4 -- how somebody carries one
local everything = 2 -- no detail left out

function effects.Play(name, position)
  local wish = SceneEffectParams.New()
  wish:Reset()
  wish.mEffectName, wish.mPosition, wish.mPlayMode, wish.mHideLevel = name, position, once, everything
  SceneEffectPool.Instance():Get():Play(wish)
end

-- On somebody, until body:RemoveStaticEffect(effect) or the end of the body.
function effects.Attach(name, body)
  local wish = EffectSpawnParams.New()
  wish:Reset()
  wish.mEffectName, wish.mKind, wish.mHideLevel = name, untilRemoved, everything
  wish.mAttachInfo:Set(follow, '', Vector3.New(0, 0.05, 0))
  return body:AddEffect(wish)
end

function effects.Sound(name)
  SoundManager.Instance():PlayEffect(name, false)
end

return effects
