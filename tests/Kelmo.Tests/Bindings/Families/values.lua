local Rect, Matrix, v2, v3, v4 = Engine.Rect, Engine.Matrix4x4, Vector2.New, Vector3.New, Vector4.New

-- Rectangles: corners keep the opposite edge, position and centre the size.
local function after(name, value)
  local rect = Rect.New(0, 0, 10, 10)
  rect[name] = value
  return rect
end
equal(Rect.New(4, 0, 6, 10), after('MinX', 4))
equal(Rect.New(0, 0, 4, 5), after('MaxCorner', v2(4, 5)))
equal(Rect.New(-5, -5, 10, 10), after('Centre', v2(0, 0)))
equal(-3, after('Width', -3).MaxX)
equal(0.10000000149011612, after('X', 0.1).X)

local box = Rect.New(0, 0, 10, 10)
equal(true, box:Contains(v2(0, 0))) equal(false, box:Contains(v3(10, 5, 0)))
local turned = Rect.New(10, 0, -10, 10)
equal(true, turned:Contains(v3(10, 5, 0), true)) equal(false, turned:Contains(v3(0, 5, 0), true))
fails('Rect.Contains: no form takes', box.Contains, box, 5)
equal(false, box:Overlaps(Rect.New(10, 0, 5, 5)))
local back = Rect.New(0, 0, -10, -10)
equal(false, back:Overlaps(Rect.New(-5, -5, 2, 2))) equal(true, back:Overlaps(Rect.New(-5, -5, 2, 2), true))
equal(v2(10, 0), Rect.NormalizedToPoint(box, v2(1.5, -2)))
equal(0, Rect.PointToNormalized(Rect.New(3, 0, 0, 1), v2(9, 0)).x)
local nan = Rect.New(0 / 0, 0, 1, 1)
equal(true, nan:Equals(Rect.New(nan))) equal(false, nan == Rect.New(nan))
equal(false, box:Equals(nil)) equal(false, box:Equals(5)) equal(box:HashCode(), Rect.New(box):HashCode())
equal(box:ToText(), box:ToText(nil))
fails('Rect.New: takes', Rect.New, 1, 2, 3)
fails('', box.ToText, box, 'F999999999')
fails('X: the object is missing', function() return Rect.X end)
Rect.Zero.Width = 5
equal(0, Rect.Zero.Width)

-- Matrices: position = row + 4 x column
local m = Matrix.New(v4(1, 2, 3, 4), v4(5, 6, 7, 8), v4(9, 10, 11, 12), v4(13, 14, 15, 16))
equal(2, m:GetItem(1)) equal(5, m:GetItem(0, 1)) equal(5, m:GetItem(4, 0)) equal(4, m:GetItem(3.9))
equal(v4(5, 6, 7, 8), m:GetColumn(1)) equal(v4(2, 6, 10, 14), m:GetRow(1))
equal(1, m.M00) equal(5, m.M01) equal(16, m.M33)
equal('1.00000\t5.00000\t9.00000\t13.00000', m:ToText():match('^[^\n]*')) equal(m:ToText(), tostring(m))
equal('1.00', m:ToText('F2'):match('^[^\t]*'))
fails('Invalid matrix index!', m.GetItem, m, 16)
fails('Invalid column index!', m.GetColumn, m, 4)
fails('Invalid row index!', m.GetRow, m, -1)
fails('Invalid matrix index!', m.SetRow, m, 4, v4(0, 0, 0, 0))
equal(v4(1, 5, 9, 13), m:GetRow(0))
fails('', m.ToText, m, 'F999999999')
local close = Matrix.New(m:GetColumn(0), m:GetColumn(1), m:GetColumn(2), m:GetColumn(3))
close.M00 = 1.000001
equal(true, close == m) equal(false, close:Equals(m)) equal(false, m:Equals(nil))
equal(v4(1 + 5, 2 + 6, 3 + 7, 4 + 8), m * v4(1, 1, 0, 0))
fails('Matrix4x4.Multiply: no form takes', function() return m * 2 end)
fails('Matrix4x4.New: takes', Matrix.New, v4(0, 0, 0, 0))
fails('Matrix4x4.Frustum: takes', Matrix.Frustum, 1, 2)
local half = Matrix.Identity
half:SetRow(3, v4(0, 0, 0, 2))
equal(v3(1, 1, 1), half:PointProjective(v3(2, 2, 2))) equal(v3(2, 2, 2), half:PointAffine(v3(2, 2, 2)))
near(v3(1, 2, 3), Matrix.Trs(v3(1, 2, 3), Quaternion.Identity(), v3(1, 1, 1)):PointAffine(v3(0, 0, 0)))
local planes = Matrix.Perspective(60, 2, 0.5, 100).Decomposition
near(0, Matrix.Frustum(planes).M01)
local zero = Matrix.Zero
zero.M00 = 1
equal(0, Matrix.Zero.M00) equal(false, zero:IsValidTrs())
