#include "game/wanted/zones/jet/zone_jet_chase.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/time/time_scale_provider.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/ai/jet_driver_brain.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"
#include "game/wanted/police/police_world.h"
#include "game/wanted/zones/zone_model.h"
#include "game/wanted/zones/zones_settings.h"
#include "game/weapons/projectiles/homing_rocket.h"
#include "game/weapons/projectiles/projectile_data.h"

namespace wanted {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

float Now() { return engine::TheClock().Time(); }

}  // namespace

bool ZoneJetChase::Theft::IsDestroyed() const {
  return vehicle && vehicle->GetDamageSystem() && vehicle->GetDamageSystem()->IsDead();
}

bool ZoneJetChase::Theft::IsAlive() const {
  return vehicle && vehicle->GetVehicleGo()->IsActive() && !IsDestroyed();
}

ZoneStepData ZoneJetChase::Theft::Step(ZoneStep step) const {
  const auto* unit = vehicle ? vehicle->GetVehicleGo()->GetInParents<npc::UnitData>() : nullptr;
  return {.Step = step,
          .Zone = zone,
          .Vehicle = unit && unit->Settings() ? unit->Settings()->Key() : "unknown",
          .Seconds = WholeSeconds(Now() - time)};
}

ZoneJetChase::ZoneJetChase(const ZoneJetSettings& settings, npc::UnitManager<npc::CarUnit>& manager,
                           scene::DamageHandler& damage, const core::TimeScaleProvider& timeScale,
                           player::PlayerHandler& player)
    : _settings(settings),
      _manager(manager),
      _damageHandler(damage),
      _timeScale(timeScale),
      _player(player),
      _presence(settings) {}

void ZoneJetChase::Dispose() {
  _spawnToken.Cancel();
  _isSpawning = _isReplacing = false;
  _targets.clear();
  _target.reset();
  _chase.reset();
  _wrecks.push_back({LetGoOfJet(false)});
  for (const Wreck& wreck : std::exchange(_wrecks, {})) {
    if (_manager) _manager->Release(wreck.unit.Get());
  }
  _presence.Dispose();
  _rockets.DestroyAll();
}

Node* ZoneJetChase::GetAttacker() const { return _jet ? _jet->Transform() : nullptr; }

// --- thefts ---

void ZoneJetChase::Add(ZoneModel& zone, vehicles::IEnterableVehicle& vehicle) {
  auto isThis = [&](const Theft& theft) { return theft.vehicle == &vehicle; };
  if (std::ranges::any_of(_targets, isThis) || (_target && isThis(*_target))) return;
  if (!_jet && !_isSpawning && _targets.empty()) _radioTime = Now() + _settings.TheftRadioDelay;
  _targets.push_back({&vehicle, zone.Type(), Now()});
}

void ZoneJetChase::CallOff(ZoneModel& zone) {
  std::erase_if(_targets, [&](const Theft& theft) { return theft.zone == zone.Type(); });
  if (_target && _target->zone == zone.Type()) _target.reset();
  if (_target || !_targets.empty()) return;
  _spawnToken.Cancel();
  _isSpawning = _isReplacing = false;
  _radioTime = kNever;
  EndChase("zone_bought");
  if (_jet) BeginLeaving();
}

void ZoneJetChase::OnResumed() {
  if (_jet) _nextShotTime = std::max(_nextShotTime, Now() + _settings.FirstShotDelay);
}

void ZoneJetChase::UpdateFrame(float delta) {
  if (_timeScale.Paused()) return;
  if (Now() >= _radioTime) {
    _radioTime = kNever;
    _presence.PlayRadio();
  }
  while (!_wrecks.empty() && Now() >= _wrecks.front().releaseTime) {
    _manager->Release(_wrecks.front().unit.Get());
    _wrecks.erase(_wrecks.begin());
  }

  if (!_jet) return TrySendJet();
  if (_jet->IsDead() || !_jet->IsSpawned()) return LoseJet();
  _pilot->UpdateFrame(delta);
  if (const Node* player = _player.GetMovingTransform()) {
    _presence.UpdateFlyby(Vec3::Distance(_jet->Position(), player->Position()));
  }
  if (_releaseTime == kNever) {
    Hunt();
  } else if (Now() >= _releaseTime) {
    _manager->Release(LetGoOfJet(false));
  }
}

// --- a jet comes ---

void ZoneJetChase::TrySendJet() {
  if (_isSpawning || Now() < _nextJetTime) return;
  while (!_targets.empty() && !_targets.front().IsAlive()) _targets.pop_front();
  if (!_targets.empty()) return npc::SpawnTasks::Observe(Spawn(_targets.front()));
  _isReplacing = false;
  EndChase("lost");
}

engine::Task<> ZoneJetChase::Spawn(Theft theft) {
  const engine::Ref self(this);
  _isSpawning = true;
  _spawnToken.Renew();
  const engine::CancellationToken cancellation = _spawnToken.Token();
  const Node& thief = *theft.vehicle->GetVehicleGo();
  const Vec3 offset =
      Vec3::Up() * _settings.SpawnHeight - thief.Forward().Flat().Normalized() * _settings.SpawnDistance;
  npc::CarUnit* jet = nullptr;
  try {
    jet = co_await _manager->PoolAsync(_settings.Unit, thief.Position() + offset, Quat::LookRotation(-offset),
                                       cancellation);
  } catch (...) {
    if (self && !cancellation.IsCancelled()) {
      _isSpawning = false;
      _nextJetTime = Now() + _settings.RespawnSeconds;
    }
    throw;
  }
  if (!self) co_return;
  _isSpawning = false;
  TakeOff(*jet);

  _nextShotTime = Now();
  if (std::exchange(_isReplacing, false)) co_return;
  _nextShotTime += _settings.FirstShotDelay;
  if (_chase) co_return;
  _chase = Chase{theft.zone, Now()};
  OnStepEvent(theft.Step(ZoneStep::JetChaseStart));
}

void ZoneJetChase::TakeOff(npc::CarUnit& jet) {
  Node& node = *jet.Transform();
  _jet = jet;
  _muzzles.clear();
  for (auto* weapon : node.GetBelow<vehicles::VehicleWeaponView>(true))
    _muzzles.emplace_back(weapon->GetNode());

  // A rocket that only comes near it is a hit.
  _rocketCatcher = Node::Create("RocketCatcher", &node);
  _rocketCatcher->layer = core::TagsLayers::LayerIndex(core::TagsLayers::VehiclesRagdollDamage);
  _rocketCatcher->AddComponent<engine::SphereCollider>(_settings.RocketHitRadius);

  _presence.Rig(node);
  jet.EnterableVehicle()->Lock();
  _pilot = std::make_shared<vehicles::JetDriverBrain>(_settings.ForPilot());
  _pilot->EnterVehicle(jet.EnterableVehicle());
  auto& plane = node.Require<vehicles::SimpleAirPlaneController>();
  plane.SetEngineVolumeScale(_settings.EngineVolumeScale);
  plane.StartFlying(_settings.Speed);
  GiveMapIcon(node, "map/icons/enemy");
  jet.ShowOnMap();
  _target.reset();
  _releaseTime = kNever;
}

// --- it hunts ---

void ZoneJetChase::Hunt() {
  const bool hasDestroyed = _target && _target->IsDestroyed();
  if (hasDestroyed) {
    if (_chase) ++_chase->vehiclesDestroyed;
    OnStepEvent(_target->Step(ZoneStep::StolenVehicleDestroyed));
  }
  if ((_target && _target->IsAlive()) || TryPickTarget()) return Shoot();
  EndChase(hasDestroyed ? "destroyed" : "lost");
  BeginLeaving();
}

bool ZoneJetChase::TryPickTarget() {
  _target.reset();
  while (!_target && !_targets.empty()) {
    if (_targets.front().IsAlive()) _target = _targets.front();
    _targets.pop_front();
  }
  if (!_target) return false;
  _lockOnTime = _lastShotTime = -kNever;
  _pilot->Attack(*_target->vehicle);
  return true;
}

void ZoneJetChase::Shoot() {
  const float now = Now();
  Vec3 aim;
  if (now < _nextShotTime || !_pilot->TryGetShot(aim)) return;
  // Each attack begins with a warning.
  if (now - std::max(_lastShotTime, _lockOnTime) > 2 * _settings.LockOnSeconds) {
    _presence.PlayLockOn();
    _lockOnTime = now;
    _nextShotTime = now + _settings.LockOnSeconds;
    return;
  }
  _lastShotTime = now;
  _nextShotTime = now + _settings.FireInterval;
  FireRocket(aim);
}

void ZoneJetChase::FireRocket(Vec3 aim) {
  const Node& jet = *_jet->Transform();
  const Vec3 muzzle =
      _muzzles.empty() ? jet.Position() : _muzzles[++_nextMuzzle % _muzzles.size()]->Position();
  auto& entry = _rockets.Pool(*_settings.Rocket);
  weapons::ThrowableBullet& rocket = entry.GetItem();
  rocket.Init(nullptr, &_damageHandler, entry, this);
  if (auto* own = rocket.GetNode().GetComponent<engine::Collider>()) {
    for (engine::Collider* part : jet.GetBelow<engine::Collider>(true))
      engine::ThePhysics().IgnoreCollision(*own, *part);
  }
  rocket.GetNode().SetPose(muzzle, Quat::LookRotation(aim - muzzle));
  if (auto* homing = dynamic_cast<weapons::HomingRocket*>(&rocket))
    homing->SetTarget(_target->vehicle->GetVehicleGo());
  rocket.Fire(aim);
}

// --- it goes ---

void ZoneJetChase::LoseJet() {
  if (_target && _target->IsAlive()) _targets.push_front(*_target);
  _target.reset();
  // One that was shot down on its way home belongs to no chase, and the next theft begins a new one.
  _isReplacing = _chase.has_value();
  if (_chase) ++_chase->jetsLost;
  const bool isWreck = _jet->IsSpawned();
  npc::CarUnit* jet = LetGoOfJet(true);
  if (isWreck) _wrecks.push_back({jet, Now() + _settings.WreckSeconds});
  _nextJetTime = Now() + _settings.RespawnSeconds;
}

void ZoneJetChase::EndChase(const char* reason) {
  if (!_chase) return;
  const Chase chase = *std::exchange(_chase, std::nullopt);
  OnStepEvent({.Step = ZoneStep::JetChaseEnd,
               .Zone = chase.zone,
               .Reason = reason,
               .Seconds = WholeSeconds(Now() - chase.startTime),
               .Count = chase.vehiclesDestroyed,
               .JetsLost = chase.jetsLost});
}

void ZoneJetChase::BeginLeaving() {
  _target.reset();
  _pilot->Leave();
  _releaseTime = Now() + _settings.LeaveSeconds;
}

npc::CarUnit* ZoneJetChase::LetGoOfJet(bool isShotDown) {
  npc::CarUnit* jet = _jet.Get();
  _jet.Clear();
  _releaseTime = kNever;
  if (_rocketCatcher) _rocketCatcher->Destroy();
  _presence.Clear(isShotDown);
  if (auto pilot = std::exchange(_pilot, nullptr)) pilot->ExitVehicle();
  if (!jet || !jet->Transform()) return nullptr;
  jet->HideOnMap();
  if (auto* plane = jet->Transform()->GetComponent<vehicles::SimpleAirPlaneController>()) {
    plane->SetEngineVolumeScale(1);
    plane->ResetMaxSpeed();
  }
  return jet;
}

}  // namespace wanted
