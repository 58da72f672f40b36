#pragma once
// Drivers make way for a siren that comes up behind them or towards them: they draw to the side where there is room, and
// stop until it has passed. At a crossing the siren has the right of way, and who drives before it clears it first.

#include <span>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/npc/traffic/rules/siren.h"

namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

class DrawAside {
 public:
  using Driver = vehicles::TrafficCarDriverBrain;

  explicit DrawAside(std::vector<engine::Vec3> crossings = {}) : _crossings(std::move(crossings)) {}
  // Call it after RightOfWay::Update, whose stop lines it only brings nearer.
  void Update(std::span<Driver* const> drivers, std::span<const Siren> sirens);

 private:
  struct Stop {  // at the side of the street
    engine::Ref<Driver> driver;
    engine::Vec3 place;
    float wayBack;  // m from there into his lane
    float since;    // s, game time
  };
  bool IsNearCrossing(engine::Vec3 place) const;
  bool MakeWay(Driver& driver, const Siren& siren);  // false where there is no room

  std::vector<engine::Vec3> _crossings;
  std::vector<Stop> _stops;
};

}  // namespace npc
