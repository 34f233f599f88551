-- What only a graphics card has time for: without one the processor draws, and the game looks plainer.
local looks = { hasCard = not GraphicsQuality.mGraphicsDeviceName:find('llvmpipe') }

function looks.Choose()
  GraphicsQuality.SetAntiAliasing(looks.hasCard and 4 or 1)
end

return looks
