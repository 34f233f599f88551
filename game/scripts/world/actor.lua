-- Somebody who stands, walks and fights in the scene: heroes, villagers, monsters. An actor exists as long as the server
-- says so; its body only while it is near enough to be seen.
local light = require 'world.light'
local place = require 'world.place'

local Actor = {}
Actor.__index = Actor

-- How the host plays an animation.
local once, loop = 1, 2
local fade = 1

local weaponKind, mountKind = 7, 8
local weapons = { hero = 'sword' } -- what a model holds
local dresses = 8 -- pictures in game/ui/texture/dress
local corpseTime, crumbleTime = 4, 1.5
local blows = { attack = true, skill = true }
local drawn = 0.25 -- how far into its clip a blow begins, with the arm drawn back: it counts when the server tells of it
local quick, soft = 0.08, 0.16 -- seconds in which one movement grows out of another
local pain, shock = Colour.New(1, 0.15, 0.05, 1), Colour.New(1, 0.7, 0.3, 1)
local thin = 0.4 -- how much is left of whoever hides the hero
local grip = Vector3.New(12, 0, 2) -- how a hand turns what it holds, in degrees
local south = Vector3.New(0, 0, -1)
local embers = Vector4.New(0.15, 1, 0.62, 0.2) -- width and colour

-- A function that plays the clips of a body and gives their time. The host counts fades in lengths of the clip that is
-- left, and as long as a fade goes on that stays the same one.
local function mover(body)
  local current, left, leftUntil = nil, nil, 0
  return function(clip, mode, start, seconds)
    local now = Engine.Time.Time - Engine.Time.FrameTime -- clips move on after the scripts
    if now >= leftUntil then
      left = current or 1
    end
    local length = body:GetAnimationLength(clip)
    if body:PlayAnimationFade(clip, mode, fade, start, seconds / left) and length > 0 then
      leftUntil = current and now + seconds or 0 -- the first one begins at once
      current = length
    end
    return length * (1 - start)
  end
end

-- Fields: number, kind, model, name, x, z, health, fullHealth, isRiding.
function Actor.New(fields)
  local actor = setmetatable(fields, Actor)
  actor.position = place.Ground(fields.x, fields.z)
  actor.way, actor.speed, actor.isThin = {}, 0, false
  return actor
end

function Actor:IsAlive()
  return self.fullHealth == 0 or self.health > 0
end

function Actor:IsWalking()
  return #self.way > 0
end

-- Calls ready(body), if given, once the body holds its weapon.
function Actor:Show(ready)
  if self.body or not self:IsAlive() then
    return
  end
  self.body = EntityManager.Instance():CreateEntity(self.number, self.kind, 'model/m_' .. self.model, function(body)
    body:SetBlobShadow(true)
    light.FallOn(body)
    self.isReady, self.move = true, mover(body)
    self:TakeWeapon(ready)
    self:Ride(self.isRiding)
    self:Dress() -- last: it ends in an error while the clothes are still to be downloaded
  end)
  self:PutBody()
  if self.fullHealth == 0 then
    self.body:SetMoveDirection(south) -- villagers look at whoever comes, and at the camera
  end
end

-- Players are told apart by their dress, which goes with the name.
function Actor:Dress()
  if self.model ~= 'hero' then
    return
  end
  local number = 0
  for i = 1, #self.name do
    number = (number * 31 + self.name:byte(i)) % 65521
  end
  local dress = UI.UIResManager.Instance:GetTexture('dress', tostring(number % dresses + 1))
  self.body:SetMaterialTexture('_Texture', dress)
  local cape = self.body:GetModelNode().Transform:Find('m_hero_cape')
  cape:FindComponent('Renderer').Material:SetTexture('_Texture', dress)
end

function Actor:TakeWeapon(ready)
  local name = weapons[self.model]
  if not name then
    return
  end
  self.weapon = EntityManager.Instance():CreateEntity(0, weaponKind, 'model/m_' .. name, function(weapon)
    local hand = EffectAttachInfo.New()
    hand:Set(0, 'bind_hand_r', Vector3.New(0, 0, 0)) -- the mode counts for effects only
    weapon:AttachToBone(hand, self.body)
    weapon:SetLocalEulerAngles(grip)
    light.FallOn(weapon)
    if self.isThin then
      weapon:SetAlpha(thin)
    end
    if ready then
      ready(self.body)
    end
  end)
end

function Actor:Hide()
  self:Dismount()
  if self.weapon then
    self.weapon:Release()
  end
  if self.body then
    self.body:Release()
  end
  self.weapon, self.body, self.isReady, self.pose, self.actingFor = nil, nil, false, nil, nil
  self.isThin = false
end

function Actor:PutBody()
  if self.body then
    self.body:SetPositionXYZ(self.position.x, self.position.y, self.position.z)
  end
end

-- Lets one see who stands behind.
function Actor:ThinOut(isThin)
  if not self.isReady or isThin == self.isThin then
    return
  end
  self.isThin = isThin
  for _, part in pairs { self.body, self.weapon, self.mount } do
    part:SetAlpha(isThin and thin or 1)
  end
end

-- Goes from corner to corner, in metres a second.
function Actor:Walk(way, speed)
  self.way, self.speed = way, speed or self.speed
end

function Actor:Face(position)
  if self.body then
    self.body:SetDirection(position - self.position)
  end
end

-- Plays a single movement, such as a blow. What the actor does otherwise goes on afterwards. Riders stay seated.
function Actor:Act(name)
  if self.isReady and not self.mount then
    self.pose, self.actingFor = name, self.move(name, once, blows[name] and drawn or 0, quick)
    if self.weapon and blows[name] then
      self.body:EnableWeaponTrail()
    end
  end
end

-- Whoever strikes or walks goes on.
function Actor:Flinch()
  if self.isReady then
    self.body:StartColorFlash(0.3, 0.8, pain, shock)
  end
  if not blows[self.pose] and not self:IsWalking() then
    self:Act('hit')
  end
end

function Actor:Die()
  self.way = {}
  self:Ride(false)
  self:Act('die')
  self.actingFor = self.actingFor == 0 and 0 or corpseTime -- who has no such clip would stand there
end

function Actor:Crumble()
  if not self.isReady then
    self:Hide()
    return
  end
  if self.weapon then
    self.weapon:Release()
    self.weapon = nil
  end
  self.body:StartDissolve(Engine.Time.SmoothFrameTime / crumbleTime, 0, 1, embers, 'effect/crumble.mat.ab', nil)
  Tweening.Tweens.VirtualTween.DelayedCall(crumbleTime, function() self:Hide() end) -- also what cannot dissolve
end

-- A rider steers the stag: whoever moves the one moves both.
function Actor:Ride(isRiding)
  self.isRiding = isRiding
  self:Dismount()
  if not isRiding or not self.isReady then
    return
  end
  -- Update seats him: when the stag comes, the clips of that frame have moved already, and he would stand on its back.
  self.mount = EntityManager.Instance():CreateEntity(0, mountKind, 'model/m_stag', function(mount)
    mount:SetHidden(true)
    light.FallOn(mount)
    self.hasMount = true
  end)
end

function Actor:SitDown()
  self.mount:SetHidden(false)
  self.body:AttachTo(self.mount, Vector3.New(0, 0, 0))
  self.move('ride', loop, 0, 0)
  self.isMounted, self.moveMount, self.pose = true, mover(self.mount), nil
  self.actingFor = 0 -- a blow ends here, else the stag would glide on standing legs
  if self.isThin then
    self.mount:SetAlpha(thin)
  end
end

function Actor:Dismount()
  if not self.mount then
    return
  end
  if self.isMounted then
    self.body:Detach()
    self.move('idle', loop, 0, 0) -- the next pose grows out of this one: out of the rider's it would begin in the ground
  end
  self.mount:Release()
  self.mount, self.hasMount, self.isMounted, self.pose = nil, false, false, nil
end

function Actor:Update(seconds)
  if self.hasMount and not self.isMounted then
    self:SitDown()
  end
  if self:IsWalking() then
    self:Step(self.speed * seconds)
  end
  if self.actingFor then
    if self:IsWalking() then -- else he would slide over the ground until the clip is over
      self.actingFor = math.min(self.actingFor, quick)
    end
    self.actingFor = self.actingFor - seconds
    if self.actingFor > 0 then
      return
    end
    self.actingFor = nil
    if self.isReady then
      self.body:StopWeaponTrail()
    end
    if not self:IsAlive() then
      self:Crumble()
    end
  end
  self:Pose()
end

function Actor:Step(length)
  local x, z = self.position.x, self.position.z
  while length > 0 and self.way[1] do
    local corner = self.way[1]
    local dx, dz = corner.x - x, corner.z - z
    local distance = math.sqrt(dx * dx + dz * dz)
    if distance <= length then
      x, z, length = corner.x, corner.z, length - distance
      table.remove(self.way, 1)
    else
      x, z, length = x + dx / distance * length, z + dz / distance * length, 0
    end
    if self.body then
      self.body:SetDirection(Vector3.New(dx, 0, dz))
    end
  end
  self.position, self.hasMoved = place.Ground(x, z), true
  self:PutBody()
end

-- Shows what the actor is doing.
function Actor:Pose()
  if not self.isReady or not self:IsAlive() then
    return
  end
  local pose = not self:IsWalking() and 'idle' or self.speed < 2 and 'walk' or 'run'
  if pose == self.pose then
    return
  end
  self.pose = pose
  if self.isMounted then
    self.moveMount(pose, loop, 0, soft)
    pose = 'ride'
  end
  self.move(pose, loop, 0, soft)
end

return Actor
