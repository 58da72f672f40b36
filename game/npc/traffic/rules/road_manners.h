#pragma once
// Drivers and people look out for each other. A driver is told how far it is to somebody on his way and to the car
// that he follows; a walker asks at the kerb whether a car is coming. The cars' own eyes take in nothing as light as a
// person, and are shut while physics has the car.

#include <optional>
#include <span>
#include <vector>

#include "engine/math/vec.h"

namespace vehicles {
class TrafficCarDriverBrain;
}

namespace npc {

class RoadManners {
 public:
  using Driver = vehicles::TrafficCarDriverBrain;
  struct Person {
    engine::Vec3 place, velocity;
  };

  void Update(std::span<Driver* const> drivers, std::span<const Person> people);
  // Whether a car's way leads over this line.
  bool IsCarComing(engine::Vec3 from, engine::Vec3 to, bool onlyMoving) const;
  // The direction in which somebody who stands here makes room for a car that has to stop for him.
  std::optional<engine::Vec3> WayOutOfLane(engine::Vec3 place) const;

 private:
  // Where one car is about to drive.
  struct Way {
    static constexpr float kStep = 1;  // m between its points; the first is the car's middle
    Driver* driver = nullptr;          // only for the time of an update
    engine::Vec3 heading;
    float speed = 0;  // m/s
    std::vector<engine::Vec3> points;

    bool IsNear(engine::Vec3 place) const;
    std::optional<float> DistanceTo(const Person& person) const;
    bool Brushes(const Person& person) const;
    std::optional<float> DistanceBehind(const Way& other) const;
  };
  static Way WayOf(Driver& driver);

  std::vector<Way> _ways;
};

}  // namespace npc
