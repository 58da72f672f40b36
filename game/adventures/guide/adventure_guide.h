#pragma once
// The one at the end of the bridge, who tells what is wrong on his island. The street's own spawners bring him; he is known
// by his unit, cannot be hurt and bears no grudge.

#include "engine/base/object.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/screens/subscriptions.h"

namespace core {
class TalkCard;
}
namespace npc {
class HumanBotUnit;
template <class T>
class UnitManager;
}  // namespace npc
namespace ui {
class WorldSign;
}

namespace adventures {

class AdventureHandler;
class AdventuresConfig;

class AdventureGuide : public engine::Tracked {
 public:
  AdventureGuide(BiomeRoot& biome, AdventureHandler& handler, const AdventuresConfig& config,
                 npc::UnitManager<npc::HumanBotUnit>& npcManager);
  ~AdventureGuide();
  void Starting();
  void UpdateFrame();
  void Dispose();

  void Talk();
  npc::HumanBotUnit* Npc() const { return _npc.Get(); }

 private:
  void OnSpawned(npc::HumanBotUnit& unit);
  void OnReleased(npc::HumanBotUnit& unit);
  void Calm();
  void ShowMarker();
  void Answer();

  BiomeRoot& _biome;
  AdventureHandler& _handler;
  const AdventuresConfig& _config;
  npc::UnitManager<npc::HumanBotUnit>& _npcManager;
  core::Subscriptions _listening, _npcListening;
  engine::Ref<npc::HumanBotUnit> _npc;
  engine::Ref<ui::WorldSign> _marker;
  engine::Ref<core::TalkCard> _talk;
  bool _isHit = false;
};

}  // namespace adventures
