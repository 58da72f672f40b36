#pragma once
// The street's part in the book: whom he defeats and what he drives counts. Its cameras rest behind the book's page.

#include "engine/scene/node.h"
#include "game/core/screens/subscriptions.h"

namespace npc {
class IRoleVictim;
}
namespace player {
class PlayerHandler;
}
namespace scene {
class VictimsHandler;
}

namespace profile {

class CollectionsProvider;

class CollectionsHandler : public engine::Tracked {
 public:
  static constexpr const char* ProgressReasonVehicleEnter = "vehicle_enter";

  CollectionsHandler(scene::VictimsHandler& victims, player::PlayerHandler& player,
                     CollectionsProvider& collections)
      : _victims(victims), _player(player), _collections(collections) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnVictim(const npc::IRoleVictim& victim);
  void OnVehicle();

  scene::VictimsHandler& _victims;
  player::PlayerHandler& _player;
  CollectionsProvider& _collections;
  core::Subscriptions _listening;
};

}  // namespace profile
