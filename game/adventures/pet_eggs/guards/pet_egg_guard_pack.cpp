#include "game/adventures/pet_eggs/guards/pet_egg_guard_pack.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/math/noise.h"
#include "engine/render/cameras/camera.h"
#include "game/adventures/enemies/adventure_sight.h"
#include "game/adventures/pet_eggs/guards/ring_angles.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"

namespace adventures {

using Vec3 = engine::Vec3;

namespace {

float FlatDistance(Vec3 a, Vec3 b) { return (a - b).Flat().Length(); }
float AngleAround(Vec3 center, Vec3 point) { return std::atan2(point.z - center.z, point.x - center.x); }
float Delta() { return engine::TheClock().DeltaTime(); }

}  // namespace

PetEggGuardPack::PetEggGuardPack(const std::vector<Spot>& spots, const Links& links)
    : _links(links), _egg(links.egg) {
  for (const Spot& spot : spots) {
    _guards.push_back(std::make_unique<PetEggGuard>(
        spot.unit, spot.home,
        PetEggGuard::Links{
            links.manager, links.settings, links.highlighter, links.corpses,
            [this](Vec3 home, engine::Pose& place) { return TryGetRespawnPoint(home, place); }}));
  }
}

bool PetEggGuardPack::IsEggLying() const {
  return _egg && _egg->GetNode().IsActive() && _links.carrier.IsDropped(*_egg);
}

void PetEggGuardPack::UpdateFrame(Vec3 player, float runSpeed) {
  constexpr float kNoLimit = std::numeric_limits<float>::max();
  const PetEggGuardSettings& s = _links.settings;
  float distance = FlatDistance(player, _links.point.Position());
  bool isHeld = _egg && _links.carrier.Held() == _egg.Get();
  bool isOut = isHeld || _isCarrying || IsEggLying();
  float leash = isHeld ? kNoLimit : s.leashDistance;
  // It has hatched, or ripens elsewhere.
  bool isNestEmpty = !_egg || !_egg->GetNode().IsActiveSelf() || !(_egg->IsAtPoint() || isOut);
  bool isTired = isNestEmpty || distance > (isOut ? kNoLimit : s.sleepDistance);
  if (_isAwake && isTired && !IsSeen()) Sleep();
  if (!_isAwake && !isNestEmpty && (distance <= s.wakeDistance || isOut)) _isAwake = true;
  bool isHurt = false;
  for (auto& guard : _guards) {
    if (guard->UpdateLife(_isAwake, s.speedOverPlayer * runSpeed)) {
      OnGuardDied(*guard);
    } else if (guard->IsAlive()) {
      isHurt |= guard->WasHurt();
    }
  }
  if (!_isAwake) return;
  TrackPlayer(player);
  bool isPlayerDead = _links.playerDamage && _links.playerDamage->IsDead();
  _isEngaged = !isPlayerDead && !isNestEmpty &&
               (distance <= s.engageDistance || ((isHurt || isHeld || _isEngaged) && distance <= leash));
  UpdateCollector();
  if (_isEngaged) {
    UpdateRing(player);
    return UpdateAttack(player, runSpeed);
  }
  CancelAttack();
  for (auto& guard : _guards) {
    if (guard->IsAlive() && guard.get() != _collector) guard->GoHome();
  }
}

static bool IsInView(const engine::Camera& camera, Vec3 point) {
  return AdventureSight::IsInFrame(camera, point + Vec3::Up() * PetEggGuardPack::SightLow) ||
         AdventureSight::IsInFrame(camera, point + Vec3::Up() * PetEggGuardPack::SightHigh);
}

// Who is watched walks home first.
bool PetEggGuardPack::IsSeen() const {
  constexpr float kClear = 70;  // m
  const engine::Camera* camera = engine::Camera::Main();
  return camera && std::ranges::any_of(_guards, [camera](const auto& guard) {
           return guard->IsAlive() &&
                  FlatDistance(guard->Position(), camera->GetNode().Position()) < kClear &&
                  IsInView(*camera, guard->Position());
         });
}

void PetEggGuardPack::Sleep() {
  _isAwake = _isEngaged = false;
  CancelAttack();
  if (_isCarrying && _egg) _egg->PlaceAtPoint();
  _collector = nullptr;
  _isCarrying = _hasLastPlayer = _hasRing = _isRegrouping = false;
  _ring.clear();
  _angles.clear();
  for (auto& guard : _guards) guard->UpdateLife(false, 0);
}

void PetEggGuardPack::TrackPlayer(Vec3 player) {
  float delta = Delta();
  if (_hasLastPlayer && delta > 0) {
    Vec3 velocity = (player - _lastPlayer).Flat() / delta;
    if (velocity.Length() > MaxTrackedSpeed) velocity = {};
    _playerVelocity = Vec3::Lerp(_playerVelocity, velocity, engine::Clamp01(delta * VelocitySmoothing));
  }
  _lastPlayer = player;
  _hasLastPlayer = true;
}

// --- who fetches the egg ---

void PetEggGuardPack::UpdateCollector() {
  bool isLying = IsEggLying();
  if (_collector && !_collector->IsAlive()) OnGuardDied(*_collector);
  if (_collector) return Collect(isLying);
  if (!isLying) return;
  _collector = FindCollector();
  if (!_collector) return;
  _isCarrying = false;
  _collector->EndTurn();
  Collect(true);
}

void PetEggGuardPack::Collect(bool isLying) {
  if (_isCarrying) {
    const engine::Node& nest = _links.point;
    _collector->MoveTo(nest.Position(), nest.Position() + nest.Forward());
    if (FlatDistance(_collector->Position(), nest.Position()) > PlaceDistance * _collector->Scale()) return;
    if (_egg) _egg->PlaceAtPoint();
    _isCarrying = false;
    _collector = nullptr;
  } else if (isLying) {
    Vec3 egg = _egg->GetNode().Position();
    _collector->MoveTo(egg, egg);
    if (FlatDistance(_collector->Position(), egg) > _links.settings.pickupDistance * _collector->Scale())
      return;
    _links.carrier.Lift(*_egg);
    _egg->Lift(*_collector->Bearer(), _collector->CarryHeight());
    _isCarrying = true;
  } else {
    _collector = nullptr;
  }
}

PetEggGuard* PetEggGuardPack::FindCollector() const {
  PetEggGuard* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (const auto& guard : _guards) {
    if (!guard->IsAlive() || !guard->IsResting()) continue;
    float distance = FlatDistance(guard->Position(), _egg->GetNode().Position());
    if (distance < least) least = distance, nearest = guard.get();
  }
  return nearest;
}

void PetEggGuardPack::OnGuardDied(const PetEggGuard& guard) {
  if (&guard != _collector) return;
  if (_isCarrying && _egg)
    _links.carrier.DropAt(*_egg, guard.LastPosition() + Vec3::Up() * guard.CarryHeight());
  _collector = nullptr;
  _isCarrying = false;
}

// --- the ring ---

float PetEggGuardPack::PresentAngle(const PetEggGuard& guard) const {
  return AngleAround(_ringCenter, guard.Position());
}

void PetEggGuardPack::UpdateRing(Vec3 player) {
  _ring.clear();
  for (auto& guard : _guards) {
    if (guard->IsAlive() && guard.get() != _collector) _ring.push_back(guard.get());
  }
  std::erase_if(_angles,
                [this](const auto& slot) { return std::ranges::find(_ring, slot.first) == _ring.end(); });
  if (_ring.empty()) {
    _hasRing = false;
    return;
  }
  if (!_hasRing) _ringCenter = player, _ringCenterVelocity = {};
  _ringCenter =
      engine::SmoothDamp(_ringCenter, player, _ringCenterVelocity, _links.settings.ringFollowTime, Delta());
  if (!std::exchange(_hasRing, true)) {
    _angles.clear();
    std::ranges::sort(_ring, {}, [this](const PetEggGuard* guard) { return PresentAngle(*guard); });
    std::vector<float> present;
    for (const PetEggGuard* guard : _ring) present.push_back(PresentAngle(*guard));
    std::vector<float> even = EvenAngles(present);
    for (size_t i = 0; i < _ring.size(); ++i) _angles[_ring[i]] = even[i];
    _arrangedCenter = _ringCenter;
  }
  ArrangeNewcomers();
  if (FlatDistance(_ringCenter, _arrangedCenter) > _links.settings.regroupDistance) _isRegrouping = true;
  if (_isRegrouping) Regroup();
  SendToSlots(player);
}

void PetEggGuardPack::ArrangeNewcomers() {
  for (const PetEggGuard* guard : _ring) {
    if (_angles.contains(guard)) continue;
    std::vector<float> taken;
    for (const auto& [other, angle] : _angles) taken.push_back(angle);
    _angles[guard] = WidestGap(std::move(taken), PresentAngle(*guard));
  }
}

void PetEggGuardPack::Regroup() {
  std::ranges::sort(_ring, {}, [this](const PetEggGuard* guard) { return WrapAngle(_angles[guard]); });
  std::vector<float> present;
  for (const PetEggGuard* guard : _ring) present.push_back(_angles[guard]);
  std::vector<float> even = EvenAngles(present);
  float step = _links.settings.ringTurnSpeed / engine::kRadToDeg * Delta();
  bool isDone = true;
  for (size_t i = 0; i < _ring.size(); ++i) {
    float way = AngleBetween(present[i], even[i]);
    _angles[_ring[i]] = present[i] + std::clamp(way, -step, step);
    isDone &= std::fabs(way) <= step;
  }
  if (isDone) _isRegrouping = false, _arrangedCenter = _ringCenter;
}

void PetEggGuardPack::SendToSlots(Vec3 player) {
  const PetEggGuardSettings& s = _links.settings;
  float time = engine::TheClock().Time() * s.driftSpeed;
  auto drift = [&](float x, float y) { return (engine::PerlinNoise(x, y) - 0.5f) * 2 * s.drift; };
  for (PetEggGuard* guard : _ring) {
    if (!guard->IsResting()) continue;
    float angle = _angles[guard] + guard->AngleOffset;
    float radius = (guard->Shoots() ? s.flyerRingRadius : s.ringRadius) + guard->RadiusOffset;
    Vec3 slot(radius * std::cos(angle) + drift(guard->DriftSeed, time), 0,
              radius * std::sin(angle) + drift(time, guard->DriftSeed));
    guard->MoveTo(_ringCenter + _ringCenterVelocity * s.ringLeadTime + slot, player);
  }
}

// --- their attacks ---

float PetEggGuardPack::GetReach(int count, float runSpeed) const {
  const PetEggGuardSettings& s = _links.settings;
  float half = engine::kPi / float(std::max(count, 1));
  float ahead = s.escapeSeconds * runSpeed - std::cos(half) * s.ringRadius;
  float reach = ahead > 0 ? std::hypot(std::sin(half) * s.ringRadius, ahead) : s.ringRadius;
  return std::max(reach, s.ringRadius + s.hitRadius);
}

void PetEggGuardPack::UpdateAttack(Vec3 player, float runSpeed) {
  engine::Node& target = *_links.playerHandler.GetMovingTransform();
  float reach = GetReach(int(_ring.size()), runSpeed);
  for (PetEggGuard* guard : std::vector(_ring)) {
    float distance = FlatDistance(guard->Position(), player);
    bool shoots = guard->Shoots();
    Vec3 aim = shoots ? player : player + _playerVelocity * (distance / _links.settings.dashSpeed);
    if (guard->UpdateTurn(target, player, aim, distance <= (shoots ? guard->ShootRange() : reach)))
      Hit(*guard);
  }
}

void PetEggGuardPack::Hit(const PetEggGuard& guard) {
  scene::IDamage* victim = _links.playerDamage;
  bool isOnFoot = _links.playerHandler.IsWalker();
  if (!isOnFoot) {
    vehicles::IEnterableVehicle* vehicle = _links.playerHandler.GetCurrentVehicle();
    engine::Node* body = vehicle ? vehicle->GetVehicleGo() : nullptr;
    victim = body ? body->GetComponent<scene::IDamage>() : nullptr;
    if (victim && victim->IsDead()) victim = nullptr;
  }
  if (!victim) return;
  int damage = int(std::ceil(guard.HitHealthShare() * float(victim->GetMaxHealth())));
  victim->DoDamage(damage, guard.Root(), false);
  if (isOnFoot && _egg) _egg->LosePickupProgress(_links.pickup.hitPenaltySeconds);
}

void PetEggGuardPack::CancelAttack() {
  for (auto& guard : _guards) {
    if (guard->IsAlive()) guard->EndTurn();
  }
}

void PetEggGuardPack::OnPlayerDamaged(const engine::Node* attacker) {
  int frame = engine::TheClock().FrameCount();
  if (!_egg || _lastShotFrame == frame) return;
  if (std::ranges::none_of(_guards, [&](const auto& guard) { return guard->IsShooter(attacker); })) return;
  _egg->LosePickupProgress(_links.pickup.shotPenaltySeconds);
  _lastShotFrame = frame;
}

// --- where one comes back, unseen ---

bool PetEggGuardPack::TryGetRespawnPoint(Vec3 home, engine::Pose& place) const {
  Vec3 player = _links.playerHandler.GetMovingTransform()->Position();
  auto facing = [player](Vec3 from) {
    Vec3 way = (player - from).Flat();
    return engine::Pose{from, way.SqrLength() > 0.01f ? engine::Quat::LookRotation(way) : engine::Quat()};
  };
  const engine::Camera* camera = engine::Camera::Main();
  place = facing(home);
  if (!camera || !IsInView(*camera, home)) return true;
  for (int i = 0; i < RespawnTries; ++i) {
    engine::Vec2 range = _links.settings.respawnDistance;
    Vec3 way = engine::Quat::Yaw(engine::TheRandom().Range(0.0f, 360.0f)).Forward() *
               engine::TheRandom().Range(range.x, range.y);
    engine::NavHit hit;
    if (!engine::TheNavigation().FindNearest(player + way, RespawnSnapDistance, 0, engine::kAllAreas, &hit) ||
        IsInView(*camera, hit.position))
      continue;
    place = facing(hit.position);
    return true;
  }
  return false;
}

}  // namespace adventures
