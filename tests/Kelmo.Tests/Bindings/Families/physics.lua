local Physics, Object, v = Engine.Physics, Engine.SceneObject, Vector3.New
local Box, Body = Engine.BoxCollider, Engine.Rigidbody

local function box(name, place, size)
  local made = Object.New(name, Box.BoundType())
  made.Transform.Position = place
  local collider = made:FindComponent('BoxCollider')
  collider.Size = size or v(1, 1, 1)
  return collider
end

local wall = box('wall', v(0, 0, 5), v(4, 4, 1))
local ray = Ray.New(v(0, 0, 0), v(0, 0, 1))

-- A miss gives nil here, a record of zeros in the other casts.
local hit, record = Physics.RayCast(ray, nil)
equal(true, hit) equal(wall, record.collider) near(4.5, record.distance) near(v(0, 0, -1), record.normal)
equal(wall.Transform, record.transform) equal(nil, record.body)
hit, record = Physics.RayCast(ray, nil, 2)
equal(false, hit) equal(nil, record)
hit, record = Physics.LineCast(v(0, 0, 0), v(0, 0, 1), nil)
equal(false, hit) equal(0, record.distance) equal(nil, record.collider)
equal(1, select('#', Physics.RayCast(v(0, 0, 0), v(0, 0, 1))))
equal(true, Physics.RayCast(v(0, 0, 0), v(0, 0, 1), 10, -1, 0))
equal(true, (Physics.RayCast(v(0, 0, 0), v(0, 0, 1), 'anything', 10, -1, 0)))
equal(false, Physics.RayCast(ray, 10, 4))
fails('Physics.RayCast: no form takes', Physics.RayCast, ray, 'far')
fails('Physics.RayCast: takes', Physics.RayCast)
equal(true, (Physics.SphereCast(ray, 0.5, nil, 10)))
equal(true, (Physics.BoxCast(v(0, 0, 0), v(0.5, 0.5, 0.5), v(0, 0, 1), nil, Quaternion.Identity(), 10)))
equal(true, Physics.CapsuleCast(v(0, -1, 0), v(0, 1, 0), 0.5, v(0, 0, 1), 10))

-- Arrays of hits hold the same records.
local all, count = Physics.RayCastAll(ray)
equal(1, count) equal(wall, all:Get(0).collider)
equal(0, select(2, Physics.RayCastAll(ray, 1)))
equal(1, Physics.RayCastInto(ray, all)) equal(1, Physics.RayCastInto(ray, all, 10, -1, 0))
equal(1, select(2, Physics.OverlapSphere(v(0, 0, 5), 1)))
local near_it = Host.Array.New(Engine.Collider.BoundType(), 2)
equal(1, Physics.OverlapBoxInto(v(0, 0, 5), v(1, 1, 1), near_it)) equal(wall, near_it:Get(0))
equal(true, Physics.CheckSphere(v(0, 0, 5), 1))
equal(3, select('#', Physics.Penetration(wall, v(0, 0, 0), Quaternion.Identity(), wall, v(9, 0, 0), Quaternion.Identity(), nil, nil)))
near(v(2, 0, 4.5), Physics.ClosestPoint(v(9, 0, 0), wall, v(0, 0, 5), Quaternion.Identity()))

-- Colliders
hit, record = wall:RayCast(ray, nil, 2) equal(false, hit) equal(nil, record)
hit, record = wall:RayCast(ray, nil, 9) equal(true, hit) near(4.5, record.distance)
fails('takes 4 arguments', wall.RayCast, wall, ray, 9)
near(v(0, 0, 4.5), wall:ClosestPoint(v(0, 0, 0)))
fails('PhysicsMaterial expected', function() wall.Material = wall end)
stored(wall, { { 'IsTrigger', true }, { 'IsTrigger', false }, { 'Centre', v(0, 1, 0) }, { 'ContactOffset', 0.25 } })

-- Bodies fall, are pushed and find what is in their way.
local crate = box('crate', v(0, 10, 0))
local body = crate.SceneObject:AddComponent(Body.BoundType())
equal(body, crate.Body)
Engine.Time.CaptureFrameRate = 50
step(25)
assert(body.Position.y < 9.5 and body.Velocity.y < -1)
body.Velocity, body.UseGravity = v(0, 0, 0), false
body:AddForce(v(0, 0, 5), 2)
body:AddForce(0, 0, 5, 2)
step(2)
assert(body.Velocity.z > 1)
fails('number expected', body.AddForce, body, v(0, 0, 1), 1, 1)
fails('Rigidbody.AddForce: takes', body.AddForce, body)
fails('Rigidbody.SweepTest: takes', body.SweepTest, body, v(0, 0, 1))
hit, record = body:SweepTest(v(1, 0, 0), nil)
equal(false, hit) equal(0, record.distance)
equal(0, select(2, body:SweepTestAll(v(1, 0, 0))))
stored(body, { { 'Constraints', 1.9, 1 }, { 'Mass', 2 }, { 'IsKinematic', true }, { 'SolverIterations', 12.7, 12 } })
fails('Rigidbody.New: takes', Body.New, 1)

-- Settings
equal(4, Physics.IgnoredLayers) equal(-5, Physics.DefaultLayers) equal(-1, Physics.AllLayers)
stored(Physics, { { 'Gravity', v(0, -5, 0) }, { 'SolverIterations', 6.9, 6 }, { 'InterCollisionSettings', true } })
Physics.IgnoreLayerCollision(3, 4) equal(true, Physics.IsLayerCollisionIgnored(4, 3))
fails('', Physics.IgnoreLayerCollision, 3, 32)
fails('subdivisions', Physics.RebuildRegions, Bounds.New(v(0, 0, 0), v(1, 1, 1)), 1e10)
