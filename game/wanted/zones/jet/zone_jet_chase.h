#pragma once
// One jet after the vehicles stolen from the zones, in the order of their thefts, until they are destroyed or gone or
// their zone is bought. A jet that is shot down is replaced.

#include <deque>
#include <limits>
#include <memory>
#include <optional>

#include "game/npc/spawning/unit_manager.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/scene/objects/pool_handler.h"
#include "game/wanted/zones/jet/jet_presence.h"
#include "game/wanted/zones/zone_step.h"
#include "game/weapons/projectiles/throwable_bullet.h"

namespace npc {
class CarUnit;
}
namespace player {
class PlayerHandler;
}
namespace vehicles {
class IEnterableVehicle;
class JetDriverBrain;
}  // namespace vehicles

namespace wanted {

class ZoneModel;

class ZoneJetChase : public engine::Tracked, public scene::IAttackerProvider {
 public:
  ZoneJetChase(const ZoneJetSettings& settings, npc::UnitManager<npc::CarUnit>& manager,
               scene::DamageHandler& damage, const core::TimeScaleProvider& timeScale,
               player::PlayerHandler& player);
  void Dispose();

  engine::Event<const ZoneStepData&> OnStepEvent;

  void Add(ZoneModel& zone, vehicles::IEnterableVehicle& vehicle);
  void CallOff(ZoneModel& zone);
  void UpdateFrame(float delta);
  void OnResumed();  // after a pause he gets his head start again

  npc::CarUnit* Jet() const { return _jet.Get(); }  // null while none flies
  engine::Node* GetAttacker() const override;
  bool IsAttacker(const engine::Node* node) const override { return node && node == GetAttacker(); }

 private:
  static constexpr float kNever = std::numeric_limits<float>::infinity();

  // Times are game time.
  struct Theft {
    engine::Ref<vehicles::IEnterableVehicle> vehicle;
    ZoneType zone = ZoneType::Unknown;
    float time = 0;
    bool IsDestroyed() const;
    bool IsAlive() const;
    ZoneStepData Step(ZoneStep step) const;
  };
  struct Chase {
    ZoneType zone = ZoneType::Unknown;
    float startTime = 0;
    int vehiclesDestroyed = 0, jetsLost = 0;
  };
  struct Wreck {
    engine::Ref<npc::CarUnit> unit;
    float releaseTime = 0;
  };

  void TrySendJet();
  engine::Task<> Spawn(Theft theft);
  void TakeOff(npc::CarUnit& jet);
  void Hunt();
  bool TryPickTarget();
  void Shoot();
  void FireRocket(engine::Vec3 aim);
  void LoseJet();
  void EndChase(const char* reason);
  void BeginLeaving();
  npc::CarUnit* LetGoOfJet(bool isShotDown);

  const ZoneJetSettings& _settings;
  const engine::Ref<npc::UnitManager<npc::CarUnit>> _manager;
  scene::DamageHandler& _damageHandler;
  const core::TimeScaleProvider& _timeScale;
  player::PlayerHandler& _player;

  std::deque<Theft> _targets;  // waiting for their turn
  std::optional<Theft> _target;
  std::optional<Chase> _chase;

  engine::Ref<npc::CarUnit> _jet;
  std::shared_ptr<vehicles::JetDriverBrain> _pilot;
  engine::Ref<engine::Node> _rocketCatcher;
  std::vector<engine::Ref<engine::Node>> _muzzles;
  size_t _nextMuzzle = 0;
  JetPresence _presence;
  scene::PoolHandler<weapons::ThrowableBullet> _rockets;
  std::vector<Wreck> _wrecks;

  engine::CancellationSource _spawnToken;
  bool _isSpawning = false, _isReplacing = false;
  float _nextShotTime = 0, _lockOnTime = -kNever, _lastShotTime = -kNever;
  float _radioTime = kNever, _releaseTime = kNever, _nextJetTime = 0;
};

}  // namespace wanted
