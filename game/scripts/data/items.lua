-- What can lie in a bag. Its picture is icons/ICON.
local items = {
  bread = { text = 'Bread: heals 40', icon = 'bread', canUse = true },
  coin = { text = 'Coin', icon = 'coin' },
  flowers = { text = 'Flowers', icon = 'flowers' },
  potion = { text = 'Potion: heals 40', icon = 'potion', canUse = true },
  toadstool = { text = 'Toadstool', icon = 'toadstool' },
}

-- Finds for collectors: each thing in each colour.
local things = { 'berry', 'bottle', 'fern', 'fish', 'gem', 'key', 'leaf', 'ring', 'shell', 'stone' }
local colours = {
  amber = Colour.New(1, 0.72, 0.25, 1),
  blue = Colour.New(0.4, 0.6, 0.95, 1),
  brown = Colour.New(0.68, 0.48, 0.33, 1),
  green = Colour.New(0.5, 0.78, 0.4, 1),
  grey = Colour.New(0.62, 0.62, 0.66, 1),
  pink = Colour.New(1, 0.65, 0.75, 1),
  red = Colour.New(0.92, 0.36, 0.3, 1),
  teal = Colour.New(0.35, 0.78, 0.74, 1),
  violet = Colour.New(0.7, 0.5, 0.88, 1),
  white = Colour.New(1, 1, 1, 1),
}

for _, thing in ipairs(things) do
  for name, colour in pairs(colours) do
    local text = name:sub(1, 1):upper() .. name:sub(2) .. ' ' .. thing
    items[thing .. '_' .. name] = { text = text, icon = thing, tint = colour, isFind = true }
  end
end

-- Whatever else the server gives has the picture of its name.
return setmetatable(items, {
  __index = function(_, name)
    return { text = name, icon = name }
  end,
})
