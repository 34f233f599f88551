local Object, Transform, Component = Engine.SceneObject, Engine.Transform, Engine.Component

-- Making and finding
local box = Object.CreatePrimitive(3)
local renderer = box:FindComponent(Engine.MeshRenderer.BoundType())
assert(renderer and renderer == box:FindComponent('MeshRenderer'))
equal(box, renderer.SceneObject)
equal(box, box.SceneObject)
equal(nil, box:FindComponent(Engine.Canvas.BoundType()))
fails('SceneObject.FindComponent: no form takes', box.FindComponent, box, 5)
equal(nil, Object.Find('nobody'))
local array, count = box:Components(Engine.Canvas.BoundType())
equal(0, count) equal(0, array.Length)
local made = Object.New('made', Engine.Camera.BoundType(), Engine.Canvas.BoundType())
equal('made', made.Name)
assert(made:FindComponent('Camera') and Object.Find('made') == made)
fails('Type expected, got number', Object.New, 'made', 5)

local list = Host.List.New(Component.BoundType())
equal(0, select('#', made:Components(Component.BoundType(), list)))
equal(3, list.Count)
equal(3, select(2, made:ComponentsBelow(Component.BoundType(), true)))

-- Properties
stored(box, { { 'Layer', 5.9, 5 }, { 'IsStatic', true }, { 'Tag', 'Player' } })
fails('', function() box.Layer = 32 end)
equal(true, box:HasTag('Player'))
equal(box, Object.FindByTag('Player'))
equal(1, select(2, Object.FindAllByTag('Player')))
box:SetActive(false)
equal(false, box.OwnActive) equal(false, box.Active)
box:SetActive(true)

-- Copies and ends
local copy = Object.Copy(box)
assert(copy ~= box and copy.Name == box.Name and copy:FindComponent('MeshRenderer'))
copy.Name = 'copy'
equal('copy', copy.Transform.Name)
Object.Destroy(copy)
assert(Object.Find('copy'))
step(1)
equal(nil, Object.Find('copy'))
equal(true, Object.Equal(copy, nil))
fails('Tag: the object is missing', function() return copy.Tag end)
fails('the SceneObject is missing', copy.SetActive, copy, true)
equal('null', tostring(copy))

-- Messages name methods of host components. What a script does wrong inside them reaches the one who sent the message.
local holder = Object.New('graphic', Engine.UI.Image.BoundType())
local graphic, calls = holder:FindComponent('Image'), 0
graphic:AddVerticesListener(function() calls = calls + 1 end)
local before = calls
holder:SendMessage('MarkVerticesDirty')
holder.Transform:SendMessageBelow('MarkVerticesDirty', nil, 1)
holder:SendMessage('NoSuchMethod', 5)
equal(before + 2, calls)
fails('SceneObject.SendMessage: no form takes', holder.SendMessage, holder, 'x', 5, 1)
fails('SceneObject.SendMessage: no form takes', holder.SendMessage, holder, {})
local function refuse() error('refused') end
graphic:AddVerticesListener(refuse)
expect('refused')
fails('refused', holder.SendMessage, holder, 'MarkVerticesDirty')
graphic:RemoveVerticesListener(refuse)
holder:SendMessage('MarkVerticesDirty')
fails('', holder.AddComponent, holder, Host.Type.BoundType())

-- Script components
local script = holder:FindComponent('Image')
equal(false, script:IsCallPending())
script:CallLater('MarkVerticesDirty', 0)
equal(true, script:IsCallPending('MarkVerticesDirty'))
before = calls
step(2)
equal(before + 1, calls)
script:CallRepeatedly('MarkVerticesDirty', 0, 100)
script:CancelCalls()
equal(false, script:IsCallPending())
script.Enabled = nil
equal(false, script.IsActiveAndEnabled)
fails('ScriptComponent.StopRoutine: no form takes', script.StopRoutine, script, 5)
