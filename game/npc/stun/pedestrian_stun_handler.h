#pragma once
// Peaceful people do not die. Whoever is registered here sits or lies under circling stars instead, counts as
// defeated, and gets up again with full health. Those who really die get the stars too.

#include <map>
#include <optional>
#include <vector>

#include "engine/async/routine.h"
#include "engine/data/enum.h"
#include "engine/scene/node.h"

namespace scene {
class VictimsHandler;
}

namespace npc {

class HumanBotUnit;
class PedestrianStunConfig;
class Puppet;
class StunStarsView;
template <class T>
class UnitManager;

ENGINE_ENUM(StunPose, Sitting, Ragdoll);

class PedestrianStunHandler : public engine::Tracked {
 public:
  static constexpr float GroundSnapDistance = 3, GroundRayDistance = 50;  // m
  static constexpr float RagdollGetUpWait = 4, RagdollStandWait = 4;      // s

  explicit PedestrianStunHandler(const PedestrianStunConfig* config);
  void Init(scene::VictimsHandler* victimsHandler, UnitManager<HumanBotUnit>* npcManager);
  void Stop();
  void RemoveListeners() { Stop(); }

  bool IsEnabled() const;
  // Until his release. With `peacefulOnly` only a coward is taken.
  void Register(HumanBotUnit& unit, bool peacefulOnly = true, StunPose pose = StunPose::Sitting);
  void Unregister(HumanBotUnit& unit);

  // One who sits is left alone by blows and blasts; but the one that has just defeated him still throws him.
  static bool IsStunned(const Puppet* puppet);

  // For people who are no units. Null without a template of stars.
  StunStarsView* ShowBodyStars(const Puppet& puppet);
  void ReleaseBodyStars(StunStarsView* view);

 private:
  struct Stun {
    engine::RoutineHandle routine;
    engine::Ref<StunStarsView> Stars;
    bool HadLookAt = false, Healed = false;
  };
  struct Registered {
    engine::Ref<HumanBotUnit> unit;
    StunPose pose = StunPose::Sitting;
    std::optional<Stun> stun;
  };
  struct DeathWatch {
    engine::Ref<HumanBotUnit> unit;
    int listener = 0;
    engine::Ref<StunStarsView> stars;
  };

  bool OnLethalDamage(HumanBotUnit& unit);
  void ReportDefeat(HumanBotUnit& unit);
  void StartStun(Registered& entry);
  void EndStun(Registered& entry);
  void Heal(Registered& entry);
  void ShowSitting(Registered& entry, float time);
  engine::Routine Sit(Registered& entry);
  engine::Routine Lie(Registered& entry);
  float SittingTime() const;
  static void PutOnGround(HumanBotUnit& unit);

  StunStarsView* ShowStars(engine::Node* anchor, float height);
  void HideStars(engine::Ref<StunStarsView>& stars);
  void WatchForDeath(HumanBotUnit& unit);
  void EndDeathWatch(HumanBotUnit& unit);

  const PedestrianStunConfig* _config;
  scene::VictimsHandler* _victimsHandler = nullptr;
  engine::Ref<UnitManager<HumanBotUnit>> _npcManager;
  std::map<int, Registered> _units;  // by their ID, as is the next
  std::map<int, DeathWatch> _deathWatches;
  std::vector<engine::Ref<StunStarsView>> _freeStars;
};

}  // namespace npc
