#pragma once
// Dead enemies drop to the ground and sink out of sight before the pool gets them back.

#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace npc {
class HumanBotUnit;
template <class T>
class UnitManager;
}  // namespace npc

namespace adventures {

class AdventureCorpses {
 public:
  static constexpr float FallDuration = 0.4f, SinkDelay = 2, SinkDuration = 1.5f;  // seconds
  static constexpr float SinkMargin = 0.3f;                                        // metres below the ground

  explicit AdventureCorpses(npc::UnitManager<npc::HumanBotUnit>& npcManager) : _npcManager(npcManager) {}

  void Watch(npc::HumanBotUnit& unit);
  void Forget(const npc::HumanBotUnit& unit);
  void UpdateFrame();
  void ReleaseAll();

 private:
  struct Corpse {
    engine::Ref<npc::HumanBotUnit> unit;
    float diedAt = -1;  // game time; below 0: he lives
    engine::Vec3 start;
    float hover = 0, depth = 0;  // metres that he floated above the ground, and that he sinks
  };
  bool Sink(Corpse& corpse) const;  // true when he is out of sight

  npc::UnitManager<npc::HumanBotUnit>& _npcManager;
  std::vector<Corpse> _corpses;
};

}  // namespace adventures
