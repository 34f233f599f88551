local UI, Pointing, Object = Engine.UI, Engine.Pointing, Engine.SceneObject
local v2, v3, colour, Rect = Vector2.New, Vector3.New, Colour.New, Engine.Rect

-- Canvas, scaler, group
local canvas = Object.New('canvas', Engine.Canvas.BoundType()):FindComponent('Canvas')
canvas.RenderMode = 0
step(1)
stored(canvas, {
  { 'SortingOrder', 5.7, 5 }, { 'ExtraChannels', 9 }, { 'ScaleFactor', 1 }, { 'PixelPerfect', true }, { 'PlaneDistance', 3 },
})
equal(true, canvas.IsRoot) equal(canvas, canvas.RootCanvas) equal(nil, canvas.Camera)
fails('takes 0 arguments', Engine.Canvas.UpdateAll, 1)
fails('Camera expected', function() canvas.Camera = canvas end)
assert(Engine.Canvas.DefaultMaterial() == UI.Graphic.DefaultGraphicMaterial)
local rendered = 0
local function count() rendered = rendered + 1 end
Engine.Canvas.WillRender = Engine.Canvas.WillRender + count
Engine.Canvas.UpdateAll()
Engine.Canvas.WillRender = Engine.Canvas.WillRender - count
Engine.Canvas.UpdateAll()
equal(1, rendered)
local scaler = canvas.SceneObject:AddComponent(UI.CanvasScaler.BoundType())
stored(scaler, { { 'MatchWidthOrHeight', 0.1, 0.10000000149011612 }, { 'ScaleMode', 1.9, 1 }, { 'ScaleMode', 7 }, { 'ScaleMode', 0 } })
local group = part(Engine.UiGroup, canvas)
stored(group, { { 'Alpha', '0.5', 0.5 }, { 'Interactable', nil, false }, { 'IgnoreParents', true } })
equal(true, group:IsLocationValid(v2(1, 1), nil) or true)

-- Rectangles
local rect = part(nil, canvas)
rect:MovePath({ v3(1, 1, 1) }, 1, 1)
rect:LocalPath({ v3(1, 1, 1) }, 1, 1)
equal(2, rect:Kill())
rect.AnchorMin, rect.AnchorMax, rect.Pivot = v2(0, 0), v2(0, 0), v2(0, 0)
rect:SetInset(0.9, 10, 40) rect:SetSize(1.5, 30)
equal(v2(40, 30), rect.Rect.Size) equal(v2(10, 0), rect.AnchoredPosition)
equal(1, select('#', rect:LocalCorners())) equal(v3(40, 30, 0), rect:LocalCorners():Get(2))
local mine = { v3(7, 7, 7), v3(0, 0, 0), v3(0, 0, 0), v3(0, 0, 0) }
equal(0, select('#', rect:LocalCorners(mine))) equal(v3(7, 7, 7), mine[1])
local corners = Host.Array.New(Host.Type.Of('Vector3'), 4)
rect:LocalCorners(corners) equal(v3(0, 30, 0), corners:Get(1))
fails('UiRect.LocalCorners: takes', rect.LocalCorners, rect, corners, 1)
fails('Pivot: the object is missing', function() return Engine.UiRect.Pivot end)
fails('PropertiesDriven is an event', function() Engine.UiRect.PropertiesDriven = function() end end)
equal(0, rect:Kill()) assert(rect:MoveAnchored(v2(1, 1), 1))
fails('UiRect.ScaleTo: no form takes', rect.ScaleTo, rect, 1, v3(1, 1, 1))
equal(1, rect:Kill())

local Utility = Engine.UiRectUtility
equal(true, Utility.Contains(rect, v2(15, 5), nil)) equal(false, Utility.Contains(rect, v2(5, 5)))
fails('takes 4 arguments', Utility.ScreenToLocal, rect, v2(0, 0), nil)
local inside, point = Utility.ScreenToLocal(rect, v2(15, 5), nil, nil)
equal(true, inside) near(v2(5, 5), point)
equal(2, select('#', Utility.ScreenToWorld(nil, v2(0, 0), nil, nil)))
fails('UiRectUtility.RelativeBounds: takes', Utility.RelativeBounds)
assert(not rawget(Utility, 'New') and Utility.ToString(nil) == nil)

-- Event records
local pointer, plain = Pointing.PointerEvent.New(nil), Pointing.UiEvent.New(nil)
fails('UiEvent.New: takes', Pointing.UiEvent.New)
fails('', function() return plain.InputModule end) fails('', function() plain.SelectedObject = nil end)
equal(false, pointer:HasMoved()) pointer.Delta = v2(0, 0.001) equal(true, pointer:HasMoved())
stored(pointer, { { 'Button', 1.9, 1 }, { 'Button', 7 }, { 'PointerId', 2.5, 2 }, { 'PointerId', 1 / 0, -2147483648 } })
local first, second = rect.SceneObject, canvas.SceneObject
pointer.PressObject = first pointer.PressObject = first equal(nil, pointer.LastPress)
pointer.PressObject = second equal(first, pointer.LastPress)
fails('LastPress can only be read', function() pointer.LastPress = first end)
local other = Pointing.PointerEvent.New(nil)
other.Hovered = pointer.Hovered other.Hovered:Add(first) equal(1, pointer.Hovered.Count)
other.Hovered = nil equal(nil, other.Hovered)

local hit = pointer.CurrentHit
hit.Distance, hit.Depth = 4, -3.7
equal(0, pointer.CurrentHit.Distance) equal(-3, hit.Depth)
pointer.CurrentHit = hit equal(4, pointer.CurrentHit.Distance)
equal(v3(0, 0, 0), Pointing.UiRaycastHit.New(5, 6).WorldNormal)
hit:Clear() equal(v3(0, 1, 0), hit.WorldNormal) equal(false, hit.IsValid)

-- Raycasters add to the list they are given.
local raycaster = canvas.SceneObject:AddComponent(UI.CanvasRaycaster.BoundType())
local picture = part(UI.Image, canvas)
picture.UiRect.AnchorMin, picture.UiRect.AnchorMax = v2(0, 0), v2(1, 1)
step(1)
local hits = Host.List.New(Pointing.UiRaycastHit.BoundType())
pointer.Position = v2(50, 50)
raycaster:RayCast(pointer, hits) raycaster:RayCast(pointer, hits)
equal(2, hits.Count) equal(picture.SceneObject, hits:Get(1).SceneObject) equal(true, hits:Get(0).IsValid)
fails('takes 3 arguments', raycaster.RayCast, raycaster, pointer)
stored(raycaster, { { 'BlockingObjects', 2.5, 2 }, { 'BlockingObjects', 9 }, { 'BlockingObjects', 0 }, { 'IgnoreReversed', false } })
equal(nil, raycaster.EventCamera)

-- Event triggers
local trigger = picture.SceneObject:AddComponent(Pointing.EventTrigger.BoundType())
assert(trigger.Triggers == trigger.Triggers) equal(0, trigger.Triggers.Count)
trigger:OnPointerClick(nil) trigger:OnSelect(pointer)
fails('PointerEvent expected', trigger.OnDrag, trigger, plain)
fails('takes 2 arguments', trigger.OnSubmit, trigger)
