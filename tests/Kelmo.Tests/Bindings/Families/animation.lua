local Object, v = Engine.SceneObject, Vector3.New
local Curve, Key, Clip = Engine.AnimationCurve, Engine.Keyframe, Engine.AnimationClip

-- A clip made by a script opens a door.
local door = Object.New('door', Engine.Animation.BoundType())
local player = door:FindComponent('Animation')
local open = Clip.New()
open.Name, open.WrapMode = 'open', 8.5
open:SetCurve('', Engine.Transform.BoundType(), 'LocalPosition.y', Curve.Linear(0, 0, 1, 2))
near(1, open.Length) equal(8, open.WrapMode) equal(false, open.IsEmpty)
fails('takes 5 arguments', open.SetCurve, open, '', Engine.Transform.BoundType(), 'x')
player:AddClip(open, 'open')
player:AddClip(open, 'crack', 0, 15)
fails('Animation.AddClip: takes', player.AddClip, player, open, 'open', 0)
equal(2, player:ClipCount()) equal(open, player:GetClip('open')) equal(nil, player:GetClip('shut'))
equal(true, player:Play('open')) equal(true, player:IsPlaying('open')) equal(false, player:Play('shut'))
Engine.Time.CaptureFrameRate = 10
step(6)
assert(door.Transform.LocalPosition.y > 0.8)
player.Clip = open
equal(true, player:Play(4)) equal(true, player:Play())
fails('Animation.Play: no form takes', player.Play, player, true)
fails('Animation.Stop: takes', player.Stop, player, 'open', 1)
assert(player:GetItem('open') and player.Item.open == player:GetItem('open'))
equal(1, select('#', player:CrossFadeQueued('open')))
local names, states = 0, player:States()
while states:Next() do names = names + 1 end
assert(names >= 2)
player:RemoveClip(open)
player:RemoveClip('crack')
equal(0, player:ClipCount())
fails('Animation.RemoveClip: no form takes', player.RemoveClip, player, false)
fails('Animation.New: takes', Engine.Animation.New, 1)
stored(open, { { 'FrameRate', 30 }, { 'IsLegacy', true } })

-- Curves and keys
equal(0, Key.New().OutWeight)
for _, count in ipairs { 1, 3, 5, 7 } do fails('Keyframe.New: takes', Key.New, unpack({ 1, 2, 3, 4, 5, 6, 7 }, 1, count)) end
local curve = Curve.New(Key.New(0, 0), Key.New(1, 10))
equal('number', type(curve:AddKey(2, 5)))
fails('AnimationCurve.AddKey: takes', curve.AddKey, curve, 1, 2, 3)
fails('takes 4 arguments', Curve.Linear, 0, 0, 1)
equal(true, Curve.Equals(nil, nil)) equal(false, Curve.Equals(nil, curve))
stored(curve, { { 'PreWrap', 2.9, 2 } })

-- An animator without a controller answers all the same.
local animator = Object.New('figure', Engine.Animator.BoundType()):FindComponent('Animator')
local hash = Engine.Animator.HashOf('Walk')
assert(hash == math.floor(hash) and math.abs(hash) <= 2 ^ 31)
fails('takes 1 argument', Engine.Animator.HashOf, animator, 'Walk')
fails('Animator.SetFloat: takes', animator.SetFloat, animator, 'Speed', 1, 0.1)
fails('Animator.SetBool: no form takes', animator.SetBool, animator, 'On', 1)
fails('Animator.CrossFade: takes', animator.CrossFade, animator, 'Walk')
fails('Animator.Play: no form takes', animator.Play, animator, 'Walk', true)
equal(0, select(2, animator:CurrentClips(0))) equal(0, select(2, animator:GetBehaviours(hash, 0)))
equal(1, select('#', animator.Parameters))
animator:SetLookAtWeight(1) fails('Animator.SetLookAtWeight: takes', animator.SetLookAtWeight, animator)
for _, goal in ipairs { 0, -1, 1e10, 1 / 0 } do animator:SetGoalPosition(goal, v(1, 2, 3)) end
equal(v(1, 2, 3), animator:GetGoalPosition(0))
stored(animator, { { 'Speed', 0.5 }, { 'UpdateMode', 2.5, 2 }, { 'CullingMode', 9 }, { 'BodyPosition', v(1, 0, 0) } })
fails('Animator.New: takes', Engine.Animator.New, 1)
