-- What the game knows of each model that walks about: its picture on panels, where its head ends, and what it holds.
return {
  hero = { face = 'face_hero', height = 1.5, weapon = 'sword' },
  baker = { face = 'face_baker', height = 1.5 },
  farmer = { face = 'face_farmer', height = 1.55 },
  mushroom = { face = 'face_mushroom', height = 1.15 },
  gloomcap = { face = 'face_gloomcap', height = 1.15 },
}
