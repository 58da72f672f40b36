#pragma once
// What somebody on land does about a target that is over water: he goes to the water's edge, and either holds the
// shore or goes in after it.

#include <optional>

#include "game/npc/swim/waters.h"

namespace npc {

class NpcBrain;

enum class WaterChaseDecision { None, Chase, Hold };

class WaterChase {
 public:
  WaterChase(NpcBrain& brain, const Waters& waters, const NpcAiSwimSettings& settings)
      : _ai(brain), _waters(waters), _settings(settings) {}

  bool isAllowed = true, isAlways = false;
  WaterChaseDecision Decision() const { return _decision; }
  void Forget(float pause);  // decides anew after so many seconds

  // Each frame on land; true when it has looked.
  bool Update(float delta);
  void EndApproach();
  float FiringRange() const;

  bool CanSwimOnFromShallows() const;
  bool CanStepOff() const;  // from a quay, a pier or a beach

 private:
  struct Saved {
    float attackDistance, tooCloseDistance, stoppingDistance;
    engine::AreaMask areaMask;
  };
  void Approach(engine::Vec3 target);
  void SetDistances(const Saved& distances);
  bool IsInFiringRange(engine::Vec3 point) const;
  bool ShouldEnter() const;

  NpcBrain& _ai;
  const Waters& _waters;
  const NpcAiSwimSettings& _settings;
  WaterChaseDecision _decision = WaterChaseDecision::None;
  std::optional<Saved> _saved;
  float _checkTimer = 0;
};

}  // namespace npc
