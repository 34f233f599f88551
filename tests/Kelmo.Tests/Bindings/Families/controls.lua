local UI, v2, colour = Engine.UI, Vector2.New, Colour.New
local canvas = Engine.SceneObject.New('canvas', Engine.Canvas.BoundType())
local Pointer = Engine.Pointing.PointerEvent

-- Selectables
local button, twin = part(UI.Button, canvas), part(UI.Button, canvas)
stored(button, { { 'Transition', 2.9, 2 }, { 'Transition', 7 }, { 'Transition', 0 }, { 'Interactable', true } })
twin.Navigation = button.Navigation
twin.AnimationTriggers = button.AnimationTriggers equal(button.AnimationTriggers, twin.AnimationTriggers)
fails('NavigationSettings expected', function() button.Navigation = nil end)
local image, label = part(UI.Image, button), part(UI.Text, button)
button.Image = image equal(image, button.TargetGraphic)
button.TargetGraphic = label equal(nil, button.Image)
fails('Image expected', function() button.Image = label end)
assert(UI.Selectable.AllSelectables ~= UI.Selectable.AllSelectables) equal(2, UI.Selectable.AllSelectables.Count)
twin.Enabled = false equal(1, UI.Selectable.AllSelectables.Count)
equal(nil, button.Animator) equal(nil, button:FindLeft())
local group = button.SceneObject:AddComponent(Engine.UiGroup.BoundType())
group.Interactable = false equal(true, button.Interactable) equal(false, button:IsInteractable())
fails('takes 2 arguments', button.OnPointerClick, button)
fails('PointerEvent expected', button.OnPointerClick, button, Engine.Pointing.UiEvent.New(nil))
button.Clicked = button.Clicked
fails('', function() button.Clicked = image end)

-- Sliders
local slider = part(UI.Slider, canvas)
slider.MaxValue = 10
stored(slider, { { 'Value', 12, 10 }, { 'WholeNumbers', true }, { 'Value', 2.5, 2 }, { 'Value', 3.5, 4 }, { 'Value', 2.4, 2 } })
slider.MinValue = 5 equal(5, slider.Value)
slider.NormalizedValue = 1.5 equal(10, slider.Value)
stored(slider, { { 'Direction', 1.8, 1 }, { 'Direction', 2 } })
fails('takes 3 arguments', slider.SetDirection, slider, 1)
local other = part(UI.Slider, canvas)
other.ValueChanged = slider.ValueChanged equal(slider.ValueChanged, other.ValueChanged)
other.ValueChanged = nil other.Value = 0.5 equal(0.5, other.Value)
fails('UiRect expected', function() slider.FillRect = image end)
local bar = part(UI.Scrollbar, canvas)
stored(bar, { { 'Direction', 3.9, 3 }, { 'StepCount', 4.7, 4 }, { 'Size', 2, 1 }, { 'HandleRect', part(nil, bar) } })

-- Toggles
local club = part(UI.ToggleGroup, canvas)
local red, blue = part(UI.Toggle, club), part(UI.Toggle, club)
red.Group, blue.Group = club, club
red.IsOn = true blue.IsOn = true equal(false, red.IsOn)
blue.IsOn = false equal(true, blue.IsOn)
local on, names = club:ActiveToggles(), 0
red.IsOn = true
while on:Next() do equal(red, on.Current) names = names + 1 end
equal(1, names)
club:SetAllOff() equal(false, club:AnyOn()) equal(false, club.AllowSwitchOff)
fails('', club.NotifyOn, club, part(UI.Toggle, canvas))
fails('', red.OnPointerClick, red, nil)
local click = Pointer.New(nil)
click.Button = 1 red:OnPointerClick(click) equal(false, red.IsOn)
click.Button = 0 red:OnPointerClick(click) equal(true, red.IsOn)
stored(red, { { 'GraphicTransition', 0.6, 0 } })

-- Entry fields
local entry = part(UI.InputField, canvas)
entry.TextComponent = part(UI.Text, entry)
stored(entry, {
  { 'ContentType', 2.9, 2 }, { 'ContentType', 0 }, { 'AsteriskChar', 65601, 65 }, { 'Text', 'abc' }, { 'CaretPosition', 9, 3 },
})
entry.ValidateInput = function(text, position, typed) return typed end
assert(type(entry.ValidateInput) == 'userdata')
entry.ValidateInput = UI.InputField.InputValidation(function(self, text) return self.code end, { code = 66 })
fails('', function() entry.ValidateInput = 5 end)
entry.ValidateInput = nil equal(nil, entry.ValidateInput) equal(nil, entry.TouchKeyboard)
fails('', UI.InputField.InputValidation)
entry:ProcessEvent(nil)

-- Lists to scroll
local view = part(UI.ScrollRect, canvas)
local content = part(nil, view)
view.Content = content equal(content, view.Content)
stored(view, { { 'MovementType', 2.7, 2 }, { 'MovementType', 7 }, { 'Velocity', v2(3, -4) }, { 'HorizontalScrollbar', bar } })
Engine.SceneObject.DestroyNow(bar.SceneObject) equal(nil, view.HorizontalScrollbar)
Engine.SceneObject.DestroyNow(content.SceneObject) equal('userdata', type(view.Content))
view:Rebuild(-0.5)
fails('takes 2 arguments', view.OnBeginDrag, view)

-- Drop-downs
local Option = UI.Dropdown.DropdownOption
equal(nil, Option.New().Text) equal('x', Option.New('x').Text) equal(nil, Option.New('x', nil).Image)
fails('Sprite expected', Option.New, 'x', 'y') fails('DropdownOption.New: takes', Option.New, 'x', nil, 1)
fails('DropdownOptionList.New: takes', UI.Dropdown.DropdownOptionList.New, 1)
local choice = part(UI.Dropdown, canvas)
local texts = Host.List.New(Host.Type.Of('String'))
for _, text in ipairs { 'one', 'two', 'three' } do texts:Add(text) end
choice:AddOptions(texts)
equal(3, choice.Options.Count) equal('two', choice.Options:Get(1).Text)
fails('Dropdown.AddOptions: takes', choice.AddOptions, choice)
fails('Dropdown.AddOptions: no form takes', choice.AddOptions, image, { 'one' })
choice.Value = 2.7 equal(2, choice.Value)
equal(nil, choice.Template)
