#pragma once
// First come, first served at the crossings. A driver waits at the edge of one for as long as his way through it meets
// that of somebody who came before him. Left to their eyes alone, drivers who arrive together all brake for each
// other, come to stand in the middle and block each other for good.
//
// A siren goes before all. They let it through, and whoever it would be stuck behind.

#include <optional>
#include <span>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/npc/traffic/rules/siren.h"

namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

class RightOfWay {
 public:
  using Driver = vehicles::TrafficCarDriverBrain;
  static constexpr float kInterval = 0.1f;  // s; Update need not be called more often

  explicit RightOfWay(std::vector<engine::Vec3> crossings = {}) : _crossings(std::move(crossings)) {}
  void Update(std::span<Driver* const> drivers, std::span<const Siren> sirens = {});

 private:
  // One driver's way through the next crossing on his route.
  struct Passage {
    engine::Ref<Driver> driver;
    engine::Vec3 crossing;
    engine::Vec3 line, heading;     // where he would wait, and how he would stand there
    float toLine = 0;               // m; negative beyond it
    std::vector<engine::Vec3> way;  // what he has not left behind yet
    std::optional<float> goesSince;

    bool Meets(const Passage& other) const;
  };

  std::optional<Passage> FindPassage(Driver& driver) const;
  bool MustWait(const Passage& passage, std::span<const Passage> earlier) const;
  bool LetsThrough(const Passage& passage, std::span<const Siren> sirens) const;

  std::vector<engine::Vec3> _crossings;
  std::vector<Passage> _passages;  // in the order of their coming
};

}  // namespace npc
