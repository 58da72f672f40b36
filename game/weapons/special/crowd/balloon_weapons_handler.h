#pragma once
// Ties a balloon to every person and vehicle around a balloon mine, and sees each of them down again.

#include <map>
#include <memory>

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/weapons/special/special_links.h"

namespace engine {
class Collider;
}
namespace npc {
class CarUnit;
class HumanBotUnit;
class UnitData;
}  // namespace npc

namespace weapons {

class BalloonFlight;

class BalloonWeaponsHandler : public engine::Tracked {
 public:
  explicit BalloonWeaponsHandler(const SpecialLinks& links);
  ~BalloonWeaponsHandler();

  void BalloonExplode(engine::Vec3 position);
  bool IsExplodeTarget(const engine::Collider& collider) const;  // its touch sets a mine off
  void UpdateFrame();
  void CancelAll();
  float GetBalloonMineFiredScale() const;

 private:
  bool IsSpared(const npc::UnitData& data) const;
  void Lift(const npc::UnitData& data);
  template <class Flight, class Unit>
  void StartFlight(Unit& unit);
  template <class Unit>
  void OnUnitReleased(Unit& unit);
  void EndFlight(int id);

  SpecialLinks _links;
  std::map<int, std::unique_ptr<BalloonFlight>> _flights;  // by the units' ids
};

}  // namespace weapons
