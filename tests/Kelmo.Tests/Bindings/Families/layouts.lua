local UI, v2 = Engine.UI, Vector2.New
local canvas = Engine.SceneObject.New('canvas', Engine.Canvas.BoundType())
local row = part(UI.HorizontalLayoutGroup, canvas)
row.SceneObject.Transform.SizeDelta = v2(100, 20)
stored(row, { { 'Spacing', 10 }, { 'ChildAlignment', 9 }, { 'ChildAlignment', 0 }, { 'ControlWidth', true }, { 'ForceExpandWidth', false } })
local cells = {}
for i = 1, 3 do
  cells[i] = part(UI.LayoutElement, row)
  cells[i].PreferredWidth = i * 10
end
step(1)
near(10, cells[1].SceneObject.Transform.Rect.Width) near(30, cells[3].SceneObject.Transform.Rect.Width)
near(80, row.PreferredWidth)
stored(cells[1], { { 'LayoutPriority', 2.7, 2 }, { 'MinWidth', 0.1, 0.10000000149011612 }, { 'IgnoreLayout', true } })
fails('PreferredWidth can only be read', function() row.PreferredWidth = 1 end)

local column = part(UI.VerticalLayoutGroup, canvas)
column.Padding = row.Padding equal(row.Padding, column.Padding)
fails('takes 1 argument', column.SetLayoutVertical, column, 1)
fails('VerticalLayoutGroup expected', column.SetLayoutVertical, cells[1])

local grid = part(UI.GridLayoutGroup, canvas)
stored(grid, { { 'Spacing', v2(1, 2) }, { 'ConstraintCount', -5, 1 }, { 'Constraint', 2.9, 2 }, { 'CellSize', v2(5, 5) } })
local fitter = part(UI.AspectRatioFitter, canvas)
stored(fitter, { { 'AspectMode', 7 }, { 'AspectMode', 1 }, { 'AspectRatio', 2 } })
local content = part(UI.ContentSizeFitter, canvas)
stored(content, { { 'HorizontalFit', 2.9, 2 }, { 'VerticalFit', 7 } })
