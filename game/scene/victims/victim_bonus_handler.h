#pragma once
// Some civilians lose their change when they are beaten; the first three of a session always do.

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace npc {
class IRoleVictim;
}

namespace scene {

class CoinsHandler;
class VictimBonusManagerData;
class VictimsHandler;

class VictimBonusHandler : public engine::Tracked {
 public:
  static constexpr int MinStartBonusesCount = 3;

  explicit VictimBonusHandler(const VictimBonusManagerData& data) : _data(data) {}
  void Init(VictimsHandler& victimsHandler, CoinsHandler& coinsHandler);
  void AddListeners();
  void RemoveListeners();
  bool HasStartBonuses() const { return _bonusesCount < MinStartBonusesCount; }

 private:
  void OnVictimDetected(npc::IRoleVictim& victim);
  void SpawnBonus(engine::Vec3 position);

  const VictimBonusManagerData& _data;
  VictimsHandler* _victimsHandler = nullptr;
  CoinsHandler* _coinsHandler = nullptr;
  int _bonusesCount = 0;
};

}  // namespace scene
