#pragma once
// Tells officers on foot what to do: run to where the player was seen last, fan out and search, attack him, or go
// back to their beat. Walking and fighting are their brains' work.

#include "engine/async/routine.h"
#include "game/wanted/police/police_world.h"

namespace wanted {

struct WantedRemoteConfig;
struct WantedRuntimeState;

class PolicePedestrianController : public engine::Tracked {
 public:
  PolicePedestrianController(const WantedSettings& settings, const WantedRemoteConfig& config,
                             WantedRuntimeState& state, const PoliceWorld& world);

  void UpdateBrains(float delta, const std::vector<Officer>& officers);
  void SetStartingSettings(const Officer& officer);  // he joins the pursuit, if there is one
  void SetNeutralSettings(const Officer& officer);

 private:
  struct Share {  // of the search: he is one of so many
    size_t index, count;
  };

  static engine::Routine SetOff(engine::Ref<PolicePedestrianController> self, Officer officer);
  static engine::Routine ShowOnMap(engine::Ref<PolicePedestrianController> self, Officer officer);
  void TrySlowDown(npc::PolicePedestrian& officer) const;
  void SetChasingSettings(npc::PolicePedestrian& officer) const;
  void UpdateLastPositionTarget(npc::PolicePedestrian& officer, Share share);
  void UpdateSearchTarget(npc::PolicePedestrian& officer, Share share) const;
  bool HasArrived(npc::HumanBotUnit& unit) const;
  engine::Vec3 GetSearchPosition(const npc::HumanBotUnit& unit, Share share) const;

  const WantedSettings& _settings;
  const WantedRemoteConfig& _config;
  WantedRuntimeState& _runtimeState;
  const PoliceWorld& _world;
  Every _brainsUpdateTimer;
};

}  // namespace wanted
