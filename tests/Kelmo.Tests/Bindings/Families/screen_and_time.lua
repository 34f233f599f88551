local Time, Screen, Info, App, Input = Engine.Time, Engine.Screen, Engine.SystemInfo, Engine.Application, Engine.Input

stored(Time, {
  { 'TimeScale', 0.1, 0.10000000149011612 }, { 'CaptureFrameRate', 29.97, 29 }, { 'CaptureFrameRate', -0.5, 0 },
  { 'FixedStep', 0.5 }, { 'FixedStep', 0.02, 0.019999999552965164 }, { 'MaxFrameTime', 0.25 }, { 'MaxParticleStep', 0.125 },
})
fails('number expected', function() Time.TimeScale = {} end)
fails('FrameCount can only be read', function() Time.FrameCount = 1 end)
Time.CaptureFrameRate, Time.TimeScale = 10, 0.5
local frame, real = Time.FrameCount, Time.Time
step(2)
equal(frame + 2, Time.FrameCount)
near(0.05, Time.FrameTime) near(0.1, Time.UnscaledFrameTime) near(real + 0.1, Time.Time)
equal(false, Time.InFixedStep)

stored(Screen, { { 'SleepTimeout', 30.7, 30 }, { 'Orientation', 3.7, 3 }, { 'AutoPortrait', nil, false } })
fails('Screen.SetResolution: takes', Screen.SetResolution, 640, 480)
fails('Screen.SetResolution: no form takes', Screen.SetResolution, 640, 480, 1)
fails('Screen.SetResolution: takes', Screen.SetResolution, 640, 480, false, 60, 1)
assert(Screen.Width > 0 and Screen.Resolutions.Length > 0 and Screen.SafeArea.Width == Screen.Width)
local size = Engine.Resolution.New(5, 5)
equal(0, size.Width)
local same = size
size.Width = 800.9
equal(800, same.Width) equal(0, same.Height)
assert(#size:ToText() > 0 and size:ToText() == tostring(size))

fails('SystemInfo.New: takes', Info.New, 1)
assert(Info.New())
equal(true, Info.SupportsTextureFormat(0.9))
equal(false, Info.SupportsFormat(1e9, -5))
fails('takes 1 argument', Info.SupportsRenderFormat)
assert(Info.ProcessorCount > 0 and Info.MaxTextureSize >= 1024 and Info.DeviceId ~= Info.UnknownId)

equal(2, select('#', App.BuildTags()))
App.SetBuildTags { 'one', 'two' }
equal(2, select(2, App.BuildTags()))
App.SetBuildTags(nil)
equal(0, select(2, App.BuildTags()))
stored(App, { { 'TargetFrameRate', 30.9, 30 }, { 'RunInBackground', nil, false }, { 'LoadingPriority', 4 } })
equal(false, App.CanLoadScene('2'))
equal(false, App.CanLoadScene(nil))
fails('Application.CanLoadScene: no form takes', App.CanLoadScene, {})
fails('Application.Quit: takes', App.Quit, 1, 2)
assert(App.Quitting ~= App.Quitting)
App.Quitting = App.Quitting
fails('Quitting is an event', function() App.Quitting = function() end end)
local lines = {}
local function note(text, stack, kind) lines[#lines + 1] = text .. kind.Value end
App.LogWritten = App.LogWritten + note
Engine.ScriptComponent.Log('hello')
App.LogWritten = App.LogWritten - note
Engine.ScriptComponent.Log('again')
equal('hello3', lines[1]) equal(1, #lines)

equal(0, select(2, Input.JoystickNames()))
equal(false, Input.IsKeyHeld(32)) equal(false, Input.WasKeyPressed('space'))
fails('Input.IsKeyHeld: no form takes', Input.IsKeyHeld, {})
fails('there are 0 touches', Input.GetTouch, 0, 7, 'ignored')
equal(0, Input.Touches.Length)
stored(Input, { { 'CompositionCursor', Vector2.New(3, 4) }, { 'MultiTouch', true }, { 'BackButtonQuits', true } })
