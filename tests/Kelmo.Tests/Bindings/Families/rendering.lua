local Camera, Material, Shader, Object = Engine.Camera, Engine.Material, Engine.Shader, Engine.SceneObject
local Target, Picture, Matrix = Engine.RenderTexture, Engine.Texture2D, Engine.Matrix4x4
local v2, v3, v4, colour = Vector2.New, Vector3.New, Vector4.New, Colour.New

-- A red wall fills the left half of a camera's picture.
local eye = Object.New('eye', Camera.BoundType()):FindComponent('Camera')
local screen = Target.New(32, 32, 24)
eye.Orthographic, eye.OrthographicSize, eye.ClearMode, eye.BackgroundColour = true, 2, 1, colour(0, 0, 1, 1)
eye.TargetTexture = screen
local wall = Object.CreatePrimitive(5)
wall.Transform.Position = v3(-2, 0, 5)
wall.Transform.LocalScale = v3(4, 4, 1)
local renderer = wall:FindComponent('Renderer')
renderer.Material = Material.New(Shader.Find('Unlit'))
renderer.Material.Colour = colour(1, 0, 0, 1)
eye:Render()
equal(colour(1, 0, 0, 1), pixel(screen, 4, 16)) equal(colour(0, 0, 1, 1), pixel(screen, 28, 16))

-- Points, rays and their forms
near(v3(16, 16, 5), eye:WorldToScreen(v3(0, 0, 5)))
near(v3(16, 16, 5), eye:WorldToScreen(v3(0, 0, 5), 1.7))
near(v3(0, 0, 5), eye:ScreenToWorld(v3(16, 16, 5)))
near(v3(0, 0, 1), eye:ScreenToRay(v3(16, 16, 0)).direction)
fails('Camera.WorldToScreen: takes', eye.WorldToScreen, eye)
fails('takes 2 arguments', eye.ScreenToViewport, eye, v3(0, 0, 0), 1)
local corners = Host.Array.New(Host.Type.Of('Vector3'), 4)
equal(0, select('#', eye:FrustumCorners(Engine.Rect.New(0, 0, 1, 1), 5, 2, corners)))
near(v3(-2, -2, 5), corners:Get(0))
fails('', eye.FrustumCorners, eye, Engine.Rect.New(0, 0, 1, 1), 5, 2, nil)

-- Cameras as a whole
equal(eye, Camera.AllEnabled:Get(0)) equal(1, Camera.EnabledCount) equal(nil, Camera.Main)
eye.Tag = 'MainCamera'
equal(eye, Camera.Main)
local cameras = Host.Array.New(Camera.BoundType(), 3)
equal(1, Camera.FillEnabled(cameras)) equal(eye, cameras:Get(0)) equal(1, Camera.FillEnabled { eye })
Camera.MakeCurrent(eye) equal(eye, Camera.Current) Camera.MakeCurrent(nil) equal(nil, Camera.Current)
fails('Camera.New: takes', Camera.New, 1)
fails('the Camera', Camera.Render, nil)

-- Callbacks replace each other; one that fails ends itself only.
local seen = {}
Camera.BeforeRender = function() error('lost') end
Camera.BeforeRender = function(camera) seen[#seen + 1] = camera end
Camera.AfterRender = function() error('late') end
expect('late')
step(1)
equal(1, #seen) equal(eye, seen[1]) equal(colour(1, 0, 0, 1), pixel(screen, 4, 16))
Camera.BeforeRender, Camera.AfterRender = nil, nil
equal(nil, Camera.BeforeRender)
Camera.AfterRender = Camera.CameraCallback(nil)
assert(Camera.AfterRender)
fails('table expected', Camera.CameraCallback, function() end, 5)

-- Stored values
stored(eye, {
  { 'ClearMode', 2.9, 2 }, { 'Depth', 3 }, { 'SensorSize', v2(20, 10) }, { 'FocalLength', 35 }, { 'GateFit', 7 },
  { 'PhysicalProperties', true }, { 'StereoSeparation', 0.5 }, { 'StereoTargetEye', 1 }, { 'CullingMask', -1 },
  { 'JitterTransparent', true }, { 'TargetDisplay', 2 }, { 'TransparencySortAxis', v3(0, 1, 0) },
})
eye.ClearMode = 1
equal(2, eye.ActiveEye) equal(false, eye.StereoEnabled)
eye:SetStereoView(1, Matrix.Identity)
equal(Matrix.Identity, eye:StereoView(1)) assert(eye:StereoView(0) == eye.WorldToCameraMatrix)
eye:ResetStereoViews()
assert(eye:StereoView(1) == eye.WorldToCameraMatrix)
local none, count = eye:GetCommandBuffers(3)
equal(0, count) equal(0, none.Length) equal(0, eye.CommandBufferCount)
eye.LayerCullDistances = eye.LayerCullDistances
equal(32, eye.LayerCullDistances.Length)
fails('', function() eye.LayerCullDistances = { 1 } end)
eye:SetTargetBuffers(screen.ColourBuffer, screen.DepthBuffer)
eye:SetTargetBuffers({ screen.ColourBuffer }, screen.DepthBuffer)
fails('Camera.SetTargetBuffers: takes', eye.SetTargetBuffers, eye, screen.ColourBuffer)

-- Cube maps: a flat target is no cube.
equal(false, eye:RenderCubeMap(screen)) equal(false, eye:RenderCubeMap(screen, 63, 2))
fails('Camera.RenderCubeMap: no form takes', eye.RenderCubeMap, eye, wall)

-- Materials by name and by id
local paint = Material.New(Shader.Find('Standard'))
local id = Shader.PropertyId('_Color')
paint:SetColour('_Color', colour(0, 1, 0, 1))
equal(colour(0, 1, 0, 1), paint:GetColour(id)) equal(paint.Colour, paint:GetColour(id + 0.9))
equal(true, paint:HasProperty(id)) equal(false, paint:HasProperty('12'))
fails('Material.SetColour: takes', paint.SetColour, paint, '_Color')
fails('Material.SetColour: no form takes', paint.SetColour, paint, '_Color', 5)
paint:SetFloats('_Many', { 1, 2, 3 })
local many, amount = paint:GetFloats('_Many')
equal(3, amount) equal(2, many:Get(1))
local list = Host.List.New(Host.Type.Of('Single'))
equal(0, select('#', paint:GetFloats('_Many', list))) equal(3, list.Count)
fails('Material.GetFloats: no form takes', paint.GetFloats, paint, '_Many', { 1 })
equal(0, select(2, paint:GetVectors('_None')))
equal(1, select('#', paint.EnabledKeywords))
paint:EnableKeyword('SHINY') equal(true, paint:IsKeywordEnabled('SHINY'))
fails('Material.GetTag: takes', paint.GetTag, paint, 'RenderType')
equal('none', paint:GetTag('Nothing', false, 'none'))
local twin = Material.New(paint)
assert(twin ~= paint and twin.Colour == paint.Colour)
fails('Material.New: no form takes', Material.New, 5)
fails('Material.New: takes', Material.New)
stored(paint, { { 'RenderQueue', 3000.5, 3000 }, { 'MainTextureOffset', v2(0.5, 0) }, { 'GiFlags', 9 } })
paint:SetBuffer('_Data', nil)

Shader.SetGlobalFloat('_Wind', 0.5) equal(0.5, Shader.GetGlobalFloat(Shader.PropertyId('_Wind')))
Shader.SetGlobalVectors('_Path', { v4(1, 2, 3, 4) }) equal(1, select(2, Shader.GetGlobalVectors('_Path')))
equal(nil, Shader.Find('nothing')) equal(nil, Shader.New)
fails('Shader.SetGlobalFloat: takes', Shader.SetGlobalFloat, '_Wind')

-- Renderers
stored(renderer, {
  { 'LayerMask', -1, 4294967295 }, { 'LayerMask', 5.7, 5 }, { 'SortingOrder', 3 }, { 'ReceiveShadows', false },
  { 'LightmapScaleOffset', v4(1, 2, 3, 4) }, { 'ProbeAnchor', wall.Transform }, { 'ProxyVolume', wall },
})
equal(1, renderer.Materials.Length) equal(false, renderer:HasPropertyBlock())
fails('Renderer.SetPropertyBlock: takes', renderer.SetPropertyBlock, renderer)
near(v3(4, 4, 0), renderer.Bounds.size)
equal(nil, renderer.AdditionalStreams) equal(0, renderer.SubMeshStart)

-- The scene's look
local look = Engine.RenderSettings
stored(look, {
  { 'Fog', true }, { 'FogMode', 1.9, 1 }, { 'FogDensity', 0.1, 0.10000000149011612 }, { 'ReflectionBounces', 2.9, 2 },
  { 'ReflectionBounces', -1.5, -1 }, { 'Skybox', paint }, { 'HaloStrength', 0.25 }, { 'CustomReflection', nil },
  { 'SubtractiveShadowColour', colour(1, 0, 1, 1) },
})
look.AmbientProbe = look.AmbientProbe
look.Skybox = nil
fails('Light expected', function() look.Sun = paint end)
equal(true, look.Equal(nil, nil)) equal(false, look.Equal(paint, nil))
