#pragma once
// Nobody drives into a shoot-out or an arrest. Where a vehicle stands with its siren on, drivers wait at a distance, and
// leave the crossing before it free. Those who are beside it already drive on, or wait where they are: in a fight
// each of them would push his way through the police cars.

#include <map>
#include <optional>
#include <span>
#include <vector>

#include "engine/math/vec.h"
#include "game/npc/traffic/rules/siren.h"

namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

class PoliceLines {
 public:
  using Driver = vehicles::TrafficCarDriverBrain;

  explicit PoliceLines(std::vector<engine::Vec3> crossings = {}) : _crossings(std::move(crossings)) {}
  // Call it before RightOfWay::Update: whoever is held back claims no crossing.
  void Update(std::span<Driver* const> drivers, std::span<const Siren> sirens);
  bool IsClosed(std::span<const engine::Vec3> way) const;

 private:
  struct Scene {
    engine::Vec3 place;
    float until;  // s, game time: it may only have moved up a little
  };
  void Remember(std::span<const Siren> sirens);
  std::optional<engine::Vec3> FindLine(const Driver& driver) const;
  std::optional<engine::Vec3> FindLine(const Driver& driver, engine::Vec3 scene) const;

  std::vector<engine::Vec3> _crossings;
  std::map<int, Scene> _scenes;
};

}  // namespace npc
