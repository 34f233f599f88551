-- What the game knows of each model that walks about: its picture on panels, what it says when one talks to it, and
-- what it holds.
return {
  hero = { face = 'face_hero', weapon = 'sword' },
  baker = { face = 'face_baker', greeting = 'Fresh bread! 新鲜的面包！' },
  farmer = { face = 'face_farmer', greeting = 'Mind the mushrooms by the gate. 小心蘑菇！' },
  mushroom = { face = 'face_mushroom' },
  gloomcap = { face = 'face_gloomcap' },
}
