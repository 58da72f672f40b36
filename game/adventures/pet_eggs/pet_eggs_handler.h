#pragma once
// Pet eggs: puts them on their nests and lets the player steal one, carry it home, hatch it. It starts some time after the
// scene; until then no egg is there.

#include <memory>
#include <set>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/adventures/pet_eggs/pet_egg_stages.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/updatable.h"

namespace map {
class MiniMapModule;
}
namespace npc {
class HumanBotUnit;
template <class T>
class UnitManager;
}  // namespace npc
namespace pets {
class PetBotUnit;
}
namespace player {
class PlayerHandler;
class PlayerWalkingCamera;
}  // namespace player
namespace scene {
class EffectsHandler;
}
namespace services {
class AdvertsProvider;
}

namespace adventures {

class PetEggCarrier;
class PetEggGuards;
class PetEggHatchShow;
class PetEggHint;
class PetEggIncubator;
class PetEggNest;
class PetEggPoint;
class PetEggStealHint;
class PetEggView;
class PetEggsProvider;

struct PetEggsBindings {
  std::vector<engine::Ref<PetEggPoint>> Nests;
  engine::Ref<engine::Node> Base;  // with the incubators
  std::string KeeperPlace;         // the city's place where the egg keeper stands
};

class PetEggsHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  struct Links {
    PetEggsBindings bindings;
    AdventuresBindings adventures;
    PetEggsProvider& provider;
    player::PlayerHandler& playerHandler;
    player::PlayerWalkingCamera& walkingCamera;
    state::InventoryMachine& inventoryMachine;
    state::InventoryMapperProvider& mapper;
    state::PlayerMachine& playerMachine;
    services::AdvertsProvider& adverts;
    npc::UnitManager<npc::HumanBotUnit>& npcManager;
    npc::UnitManager<pets::PetBotUnit>& petManager;
    map::MiniMapModule& map;
    scene::EffectsHandler& effects;
  };
  explicit PetEggsHandler(Links links);
  ~PetEggsHandler() override;
  void ReserveGuards();  // before anybody is spawned; the keeper's place is on the map from then on
  void Starting();
  void UpdateFrame() override;
  void Dispose();

  engine::Event<PetEggStage, const PetEggSettings&> OnEggStageEvent;

  PetEggView* FindEgg(const PetEggSettings& egg) const;  // null when it has none
  void PointGpsToBase();
  PetEggCarrier* Carrier() const { return _carrier.get(); }
  PetEggGuards* Guards() const { return _guards.get(); }
  PetEggHint* Hint() const { return _hint.get(); }

 private:
  struct BiomeEgg {
    const PetEggSettings* egg;
    engine::Node* point;
    float nestScale;
  };
  std::vector<BiomeEgg> CollectBiomeEggs() const;
  PetEggView& AddEgg(const PetEggSettings& egg, engine::Node& point, float nestScale, bool holdRequired);
  engine::Node* KeeperGroup() const;
  void DiscoverEggs(engine::Vec3 player);
  void Refresh();
  void Take(PetEggView& egg);
  void Report(PetEggStage stage, const PetEggSettings& egg);
  PetEggView* GetNextEgg() const;

  const Links _links;
  std::vector<engine::Ref<PetEggView>> _eggs;
  std::set<const PetEggView*> _biomeEggs;
  std::unique_ptr<PetEggCarrier> _carrier;
  std::unique_ptr<PetEggIncubator> _incubator;
  std::unique_ptr<PetEggHatchShow> _hatchShow;
  std::unique_ptr<PetEggHint> _hint;
  std::unique_ptr<PetEggStealHint> _stealHint;
  std::unique_ptr<PetEggGuards> _guards;
  core::Subscriptions _listening;
};

}  // namespace adventures
