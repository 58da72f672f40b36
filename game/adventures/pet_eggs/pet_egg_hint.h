#pragma once
// The egg keeper beside the incubators tells of the next egg; a line on the display says what to do with it.

#include <functional>

#include "game/adventures/pet_eggs/pet_egg_stages.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace core {
class TalkCard;
}
namespace engine {
class Node;
}
namespace map {
class MiniMapModule;
}
namespace npc {
class HumanBotUnit;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class PlayerHandler;
}
namespace ui {
class WorldSign;
}

namespace adventures {

class PetEggCarrier;
class PetEggStealHintView;
class PetEggView;
class PetEggsProvider;
struct PetEggHintSettings;

class PetEggHint : public engine::Tracked {
 public:
  struct Links {
    const PetEggHintSettings& settings;
    PetEggsProvider& provider;
    npc::UnitManager<npc::HumanBotUnit>& npcManager;
    map::MiniMapModule& map;
    std::function<PetEggView*()> getNextEgg;  // null: none is left
    PetEggReporter report;
    engine::Ref<engine::Node> npcGroup;  // the keeper's place; may be none
  };
  explicit PetEggHint(Links links) : _links(std::move(links)) {}
  void Starting();
  void Refresh();
  void UpdateFrame();
  void Dispose() { _listening.Clear(); }

  PetEggView* HintedEgg() const;  // while it lies free
  void ClearHint() { _hintedEgg.Clear(); }
  void ShowPopup();

 private:
  void OnNpcSpawned(npc::HumanBotUnit& unit);
  void PointTheWay();

  const Links _links;
  core::Subscriptions _listening;
  engine::Ref<npc::HumanBotUnit> _npc;
  engine::Ref<ui::WorldSign> _marker;
  engine::Ref<PetEggView> _hintedEgg;
  bool _hasHint = false;
};

class PetEggStealHint {
 public:
  struct Links {
    PetEggStealHintView& view;
    PetEggHint& hint;
    PetEggCarrier& carrier;
    player::PlayerHandler& playerHandler;
    state::PlayerMachine& playerMachine;
    map::MiniMapModule& map;
    engine::Node& base;
    const PetEggsConfig& config;
  };
  explicit PetEggStealHint(const Links& links) : _links(links) {}
  void UpdateFrame();

 private:
  core::WordIDs Message() const;  // kEmptyWord: none
  const Links _links;
};

}  // namespace adventures
