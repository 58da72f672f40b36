#pragma once
// Drivers go round what does not move on: a car that was left in the lane, a wreck, somebody who stands there. They
// stop far enough before it to swing out, and wait until the lane that they need is free; who has waited long is let
// through. Without this physics would take the car, and its driver would swerve into the oncoming traffic.

#include <map>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/object.h"
#include "game/vehicles/physics/traffic/traffic_body_bounds.h"

namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

struct Detour;

class WayRound {
 public:
  using Driver = vehicles::TrafficCarDriverBrain;
  static constexpr float kLookAhead = 45;  // m
  // A vehicle that no driver of the traffic moves, or a person.
  struct Thing {
    int id = 0;
    vehicles::TrafficBodyBounds box;
    engine::Vec3 velocity;
    bool isPerson = false;
  };

  // Call it after RightOfWay::Update, whose stop lines it only brings nearer.
  void Update(std::span<Driver* const> drivers, std::span<const Thing> things);

 private:
  // A thing that stands, as a driver sees it: metres along his route, and to the right of it.
  struct Block {
    float from, to, left, right;
    float room;  // that he leaves between it and the middle of his car
    bool IsBeside(float aside) const { return left < aside + room && right > aside - room; }
  };
  // Of a driver who waits for his turn to pass something, or passes it.
  struct Passage {
    engine::Ref<Driver> driver;
    float since = 0, needed = 0;              // s, game time: the latter when something last stood in his way
    std::vector<engine::Vec3> inOtherLane{};  // the part of his way that others may need
    std::optional<engine::Ray> end{};  // where he is back in his lane, and drives on; none while he waits
  };

  bool StandsStill(const Thing& thing) const;
  void Remember(std::span<const Thing> things);
  std::vector<Block> FindBlocks(const Driver& driver, std::span<const Thing> things) const;
  void LookAhead(Driver& driver, std::span<Driver* const> drivers, std::span<const Thing> things);
  std::optional<Detour> PlanDetour(const Driver& driver, const Block& first,
                                   std::span<const Block> blocks) const;
  bool IsTaken(const Passage& passage, std::span<Driver* const> drivers, std::span<const Thing> things) const;
  static bool IsLetThrough(const Passage& passage);
  bool GoesBefore(const Passage& passage, const Driver& other) const;
  std::optional<engine::Vec3> FindPlaceToYield(const Passage& passage, const Driver& other) const;

  struct Place {
    engine::Vec3 at;
    float since;
  };
  std::map<int, Place> _places;    // of the things
  std::vector<Passage> _passages;  // in the order of their coming
};

}  // namespace npc
