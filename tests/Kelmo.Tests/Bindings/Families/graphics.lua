local UI, v2, colour = Engine.UI, Vector2.New, Colour.New
local canvas = Engine.SceneObject.New('canvas', Engine.Canvas.BoundType())
local image = part(UI.Image, canvas)

-- What all graphics share
equal(nil, image.Texture) equal(image.UiRect, image.SceneObject.Transform) equal(canvas, image.Canvas.SceneObject)
local heard = 0
local function listen() heard = heard + 1 end
image:AddLayoutListener(listen) image:AddLayoutListener(nil)
image:MarkLayoutDirty() image:RemoveLayoutListener(listen) image:MarkLayoutDirty()
image:RemoveLayoutListener(function() end)
equal(1, heard)
image:FadeColour(colour(1, 0, 0, 1), 0, true, true) image:FadeAlpha(1, 0, true)
fails('Graphic.FadeColour: takes', image.FadeColour, image, colour(1, 0, 0, 1), 0, true)
image:Rebuild(2.7) image:Rebuild(9)
image.Material = nil
equal(true, image.RaycastTarget)

-- Images
stored(image, {
  { 'Kind', 3.9, 3 }, { 'Kind', 7 }, { 'FillMethod', 2 }, { 'FillOrigin', 1.5, 1 }, { 'FillAmount', 1.5, 1 }, { 'FillAmount', -0.2, 0 },
})
equal(nil, image.OverrideSprite)
fails('Sprite expected', function() image.Sprite = Engine.Texture2D.White end)
fails('HasBorder can only be read', function() image.HasBorder = true end)
fails('takes 3 arguments', image.IsLocationValid, image, v2(0, 0))
image:IsLocationValid(v2(0, 0), nil)
for _, case in ipairs { { 0, 3, 0 }, { 4, 3, 3 }, { 4, 5, 0 } } do
  image.FillMethod = case[1]
  image.FillOrigin = case[2]
  image:AfterDeserialise()
  equal(case[3], image.FillOrigin)
end
assert(UI.Image.DefaultSplitAlphaMaterial == image.DefaultSplitAlphaMaterial)
image:Cull(Engine.Rect.New(0, 0, 1, 1), false)

local raw = part(UI.RawImage, canvas)
raw.Texture = Engine.Texture2D.White equal(Engine.Texture2D.White, raw.MainTexture)
raw.Texture = nil equal(nil, raw.Texture)
fails('Rect expected, got nil', function() raw.UvRect = nil end)

-- Labels
local label = part(UI.Text, canvas)
equal(v2(0.5, 0.5), UI.Text.AnchorPivot(4)) equal(v2(1, 1), UI.Text.AnchorPivot(2.7)) equal(v2(0, 0), UI.Text.AnchorPivot(-1))
fails('takes 1 argument', UI.Text.AnchorPivot)
stored(label, { { 'Text', nil, '' }, { 'Text', 'hello' }, { 'FontSize', 13.8, 13 }, { 'Alignment', 12 }, { 'BestFit', true }, { 'Font', nil } })
fails('Font expected', function() label.Font = Engine.Texture2D.White end)
assert(label.CachedGenerator and label:GenerationSettings(v2(10, 10)))

-- Masks and effects
local mask = image.SceneObject:AddComponent(UI.Mask.BoundType())
equal(true, mask:MaskEnabled()) equal(image, mask.Graphic)
mask.Enabled = false
equal(true, mask:IsLocationValid(v2(-99, -99), nil))
local window = part(UI.RectMask2D, canvas)
window:AddClippable(nil) window:RemoveClippable(nil)
fails('', window.AddClippable, window, 'text')
local shadow = image.SceneObject:AddComponent(UI.Outline.BoundType())
stored(shadow, { { 'EffectDistance', v2(700, -800), v2(600, -600) }, { 'EffectColour', colour(1, 0, 1, 1) } })
for _, given in ipairs { {}, { 5 }, { nil, 5 } } do
  fails('ModifyMesh: ', shadow.ModifyMesh, shadow, unpack(given, 1, #given > 0 and #given or 0))
end
shadow.Enabled = false
shadow:ModifyMesh(nil)

-- A destroyed control still tells what it stores.
Engine.SceneObject.DestroyNow(label.SceneObject)
equal(13, label.FontSize) equal(true, label:IsDestroyed()) equal(true, UI.Text.Equal(label, nil))
fails('', function() return label.Transform end)
