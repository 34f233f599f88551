-- What the game knows of each model that walks about: its picture on panels, and what it holds.
return {
  hero = { face = 'face_hero', weapon = 'sword' },
  baker = { face = 'face_baker' },
  farmer = { face = 'face_farmer' },
  mushroom = { face = 'face_mushroom' },
  gloomcap = { face = 'face_gloomcap' },
}
