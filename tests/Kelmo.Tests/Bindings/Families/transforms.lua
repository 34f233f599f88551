local Object, Transform = Engine.SceneObject, Engine.Transform
local v = Vector3.New
local sun, earth, moon = Object.New('sun').Transform, Object.New('earth').Transform, Object.New('moon').Transform

-- Parents keep the place in the world unless told otherwise.
sun.Position = v(10, 0, 0)
earth.Position = v(12, 0, 0)
earth.Parent = sun
equal(v(2, 0, 0), earth.LocalPosition)
moon.LocalPosition = v(1, 0, 0)
moon:SetParent(earth, false)
equal(v(13, 0, 0), moon.Position)
equal(sun, moon.Root)
equal(true, moon:IsChildOf(sun))
fails('', sun.SetParent, sun, moon)
equal(nil, sun.Parent)
sun:RotateAround(v(10, 0, 0), v(0, 1, 0), 90)
near(v(10, 0, -3), moon.Position)
near(v(0, 0, -1), earth.Right)
near(0, earth:Find('moon').LocalPosition.z)
equal(nil, earth:Find('mars'))

-- Forms
local probe = Object.New('probe').Transform
probe.EulerAngles = v(0, 90, 0)
probe:Translate(v(0, 0, 1))
near(v(1, 0, 0), probe.Position)
probe:Translate(v(0, 0, 1), nil)
near(v(1, 0, 1), probe.Position)
probe:Translate(1, 0, 0, nil)
near(v(2, 0, 1), probe.Position)
fails('Transform.Translate: no form takes', probe.Translate, probe, v(1, 0, 0), 0)
fails('Transform.Translate: no form takes', probe.Translate, probe, 1, 0, 0, 0)
fails('Transform.Rotate: no form takes', probe.Rotate, probe, v(1, 0, 0), 5, 0)
probe:Rotate(v(0, 1, 0), -90)
near(v(0, 0, 1), probe.Forward)
probe:Rotate(0, 90, 0, 0)
near(v(1, 0, 0), probe.Forward)
probe:LookAt(nil)
near(v(1, 0, 0), probe.Forward)
probe:LookAt(v(2, 0, 9))
near(v(0, 0, 1), probe.Forward)
probe.Up = v(1, 0, 0)
near(v(1, 0, 0), probe.Up)
probe:SetPositionAndRotation(v(1, 2, 3), Quaternion.Identity())
near(v(2, 2, 3), probe:PointToWorld(1, 0, 0))
near(v(0, -2, -3), probe:PointToLocal(v(1, 0, 0)))
fails('Transform.PointToLocal: takes', probe.PointToLocal, probe, 1, 2)

-- Children follow the live list while they are walked.
for i = 1, 3 do Object.New(tostring(i)).Transform.Parent = probe end
equal('2', probe:GetChild(1.9).Name)
probe:GetChild(2):SetSiblingIndex(-0.5)
equal('3', probe:GetChild(0).Name)
local names, children = '', probe:Children()
while children:Next() do
  names = names .. children.Current.Name
  if #names == 1 then probe:GetChild(2).Parent = nil end
end
equal('31', names)
fails('', probe.GetChild, probe, 5)
probe:DetachChildren()
equal(0, probe.ChildCount)

-- Tweens of a transform
equal(0, probe:Kill())
local Manager = Tweening.Tweens.TweenManager
Manager.DefaultUpdate = 3
probe.LocalScale = v(1, 1, 1)
probe:ScaleTo(3, 1):SetEase(1)
probe:LocalMove(v(0, 0, 0), 1)
Manager.ManualUpdate(0.5, 0.5)
near(v(2, 2, 2), probe.LocalScale)
equal(2, probe:Pause())
fails('Transform.ShakeScale: no form takes', probe.ShakeScale, probe, 1, 'much')
fails('Transform.MovePath: no form takes', probe.MovePath, probe, { v(1, 1, 1) }, 1, 1)
probe:MovePath({ v(1, 1, 1) }, 1, 1, 1)
equal(3, probe:Complete())
near(v(1, 1, 1), probe.Position)

equal(true, Transform.Equal(nil, nil))
equal(false, Transform.Equal(sun, earth))
fails('', Transform.Equal, sun, Host.List.New(Transform.BoundType()))
