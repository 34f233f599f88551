Game = {}

function Game.Start()
  print("The game has started.")
end
