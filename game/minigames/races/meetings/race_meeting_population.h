#pragma once
// The people and parked vehicles of one meeting. Nobody else releases them.

#include <span>

#include "engine/async/task.h"
#include "game/core/catalogues/spawn_volume.h"
#include "game/minigames/races/meetings/race_meeting_npc_controller.h"
#include "game/minigames/races/meetings/racing_meeting_view.h"
#include "game/world/city/pieces/city_solids.h"

namespace npc {
class IUnit;
class SpawnManager;
class StaticVehicle;
}  // namespace npc

namespace minigames {

class RaceMeetingPopulation : public engine::Tracked {
 public:
  static constexpr float NpcInitializationTimeout = 10;  // seconds of real time

  struct Links {
    npc::SpawnManager& spawns;
    state::InventoryMapperProvider& inventoryMapper;
    state::InventoryObject& inventory;
    world::CitySolids& solids;
  };

  RaceMeetingPopulation(const Links& links, const RacesMeetingsConfig& config,
                        const RacingMeetingView& meeting);
  ~RaceMeetingPopulation();

  engine::Task<bool> SpawnAsync(engine::CancellationToken token);  // cancel it before Dispose
  // A vehicle that was wrecked or driven off is replaced while he is away.
  void UpdateFrame(float deltaTime, engine::Vec3 player);
  // Whoever stands there leaves for good.
  void ReleaseIn(std::span<const core::SpawnVolume> volumes, const npc::CarUnit* playerVehicle);
  void Dispose();

  static bool Overlaps(const npc::IUnit& unit, std::span<const core::SpawnVolume> volumes);

 private:
  struct Parked {
    std::unique_ptr<npc::StaticVehicle> role;
    engine::Pose place;
    bool IsGone() const;  // wrecked, or no longer where it was parked
  };

  engine::Task<bool> SpawnNpcAsync(engine::Pose place, engine::CancellationToken token);
  engine::Task<bool> SpawnVehicleAsync(core::UnitSettings* model, engine::Pose place,
                                       engine::CancellationToken token);
  // But for that vehicle. Somebody else may have parked there.
  bool IsFree(const engine::Pose& place, const npc::CarUnit* but = nullptr) const;
  void ReplaceVehicles(engine::Vec3 player);
  engine::Task<> FillEmptyPlaceAsync();
  void Release(npc::HumanBotUnit& unit);
  void Release(npc::StaticVehicle& role);

  const Links _links;
  const RacesMeetingsConfig& _config;
  const RacingMeetingView _meeting;
  world::SolidsHold _ground;  // however far away the player is
  std::vector<engine::Ref<npc::HumanBotUnit>> _npcs;
  std::vector<Parked> _vehicles;
  std::optional<RaceMeetingNpcController> _npcController;
  engine::CancellationToken _token;
  std::vector<engine::Pose> _emptyPlaces;  // whose vehicle is to be replaced
  engine::Task<> _filling = engine::Task<>::Done();
  float _pause = 0;  // seconds until another may come
};

}  // namespace minigames
