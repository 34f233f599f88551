local Picture, Target, Texture = Engine.Texture2D, Engine.RenderTexture, Engine.Texture
local v2, colour, Rect = Vector2.New, Colour.New, Engine.Rect

local picture = Picture.New(4, 2)
for _, count in ipairs { 0, 1, 3, 6 } do
  fails('Texture2D.New: takes', Picture.New, unpack({ 4, 4, 0, true, true, true }, 1, count))
end
fails('Texture2D.New: no form takes', Picture.New, 4, 4, 0, true)
fails('boolean expected', Picture.New, 4, 4, 0, 1, true)
fails('a texture has 1 to', Picture.New, 1e10, 4)
equal(8, Picture.New(8, 4, 0, false, false).Width)

picture:SetPixel(1.9, 0, colour(1, 0, 0, 1))
equal(colour(1, 0, 0, 1), picture:GetPixel(1, 0.9))
picture:SetPixels(0, 1, 2, 1, { colour(0, 1, 0, 1), colour(0, 0, 1, 1) })
local block, count = picture:GetPixels(0, 0, 2, 2)
equal(4, count) equal(colour(0, 0, 1, 1), block:Get(3))
equal(8, select(2, picture:GetPixels32())) equal(32, select(2, picture:GetRawData()))
for _, given in ipairs { 2, 3 } do
  fails('Texture2D.GetPixels: takes', picture.GetPixels, unpack({ picture, 0, 0, 1 }, 1, given + 1))
end
fails('', picture.SetPixels, picture, { colour(1, 1, 1, 1) })
fails('', picture.GetPixels, picture, 0, 0, 1e9, 1e9)
fails('', picture.GetPixels, picture, 99)
fails('Texture2D.Resize: takes', picture.Resize, picture, 4, 4, 0)
picture:Apply(false)
equal(3, picture.MipCount) equal(true, picture.IsReadable) equal(0, picture.Format)
stored(picture, { { 'RequestedMip', 1.5, 1 }, { 'MipBias', 0.1, 0.10000000149011612 }, { 'FilterMode', 0 }, { 'WrapMode', 1 } })
fails('the width of a Texture2D is fixed', function() picture.Width = 5 end)
near(v2(0.25, 0.5), picture.TexelSize)
local updates = picture.UpdateCount
picture:IncrementUpdateCount()
equal(updates + 1, picture.UpdateCount)
assert(Picture.White == Picture.White and Picture.Black:GetPixel(0, 0) == colour(0, 0, 0, 0))

-- Handles are no addresses.
local window = Picture.New(2, 2)
window:UseNative(picture:NativeHandle())
fails('pointer expected, got number', window.UseNative, window, 12345)
fails('', window.UseNative, window, nil)
fails('picture', window.LoadRawData, window, Target.New(2, 2, 0):NativeHandle(), 4)
fails('has 32 bytes', window.LoadRawData, window, picture:NativeHandle(), 1e9)
window:LoadRawData(picture:NativeHandle(), 32)
equal(colour(1, 0, 0, 1), window:GetPixel(1, 0))
window:LoadRawData(('\255'):rep(16))
equal(colour(1, 1, 1, 1), window:GetPixel(1, 0))
fails('takes 16 bytes', window.LoadRawData, window, 'short')
equal(4, Picture.FromNative(4, 2, 0, false, false, picture:NativeHandle()).Width)

-- Atlases
local places, packed = Picture.New(1, 1):Pack({ picture, window }, 0)
equal(2, packed) equal(2, places.Length)
local into = Host.List.New(Rect.BoundType())
equal(true, Picture.LayOutAtlas({ v2(4, 4), v2(2, 2) }, 0, 8, into)) equal(2, into.Count)
fails('', Picture.LayOutAtlas, { v2(4, 4) }, -1, 8, into)

-- Targets
fails('RenderTexture.New: takes', Target.New, 8, 8)
fails('RenderTexture.New: no form takes', Target.New, 8, 8, 0, 1)
local target = Target.New(8.9, 8, 24, 0, 0)
equal(8, target.Width)
equal(8, Target.New(target).Height) equal(8, Target.New(target.Descriptor).Width)
stored(target, { { 'IsPowerOfTwo', false, true }, { 'Samples', 4 }, { 'VrUsage', 3 }, { 'Memoryless', 1 }, { 'Depth', 16 } })
target.Width = 12
equal(12, target.Width) equal(nil, target.MipCount)
equal(true, target:Create()) equal(true, target:IsCreated()) target:Release() equal(false, target:IsCreated())
fails('RenderTexture.Discard: takes', target.Discard, target, true)
local lent = Target.GetTemporary(8, 8, 24, 0, 0, 1, 0, 0, true)
fails('boolean expected', Target.GetTemporary, 8, 8, 24, 0, 0, 1, 0, 0, 1)
fails('RenderTexture.GetTemporary: takes', Target.GetTemporary)
Target.ReleaseTemporary(lent)
Target.Active = target equal(target, Target.Active) Target.Active = nil equal(nil, Target.Active)
fails('Texture2D expected', Picture.GetPixel, target, 0, 0)
fails('is no cube', target.ToEquirectangular, target, lent)

-- Figures of the whole engine
Texture.SetAnisotropicLimits(2.9, 16.2)
fails('takes 2 arguments', Texture.SetAnisotropicLimits, 2)
fails('takes 0 arguments', Texture.SetStreamingDebugValues, 1)
assert(tostring(Texture.TotalMemory):match('^%d+$') and type(Texture.TotalMemory) == 'userdata')
stored(Texture, { { 'GlobalMipLimit', 2.5, 2 }, { 'ForceLoadAllMips', true }, { 'AnisotropicFiltering', 1 } })
