#include "game/npc/traffic/rules/right_of_way.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/vehicles/features/ai/traffic_car_driver_brain.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_motor.h"

namespace npc {

using engine::Vec3;

namespace {

// Metres from the middle of a crossing.
constexpr float kThrough = 8;  // a route that comes so near leads through it
constexpr float kInside = 10;  // ways can meet within this
constexpr float kLine = 15;    // a waiting car leaves the people room to cross before it

constexpr float kLookAhead = 80;    // m: as long as a queue gets
constexpr float kArrives = 25;      // m before the line, enough to stop gently
constexpr float kTooLate = -3;      // m: so far beyond the line he had better clear the crossing
constexpr float kTail = 2;          // m of his way behind him that a car still covers
constexpr float kWayStep = 1.5f;    // m
constexpr float kClearance = 3.8f;  // m between two ways that can be driven at once; lanes are 5 apart
constexpr float kSameArm = 0.9f;    // cosine between the headings of two who come from the same side
constexpr float kLongestTurn = 10;  // s, after which nobody waits any more for one who does not get through
constexpr float kBraking = 4;       // m/s², when a siren comes
constexpr float kClearsIt = 5;      // s, in which he turns off across its way

}  // namespace

bool RightOfWay::Passage::Meets(const Passage& other) const {
  return std::ranges::any_of(way, [&](Vec3 mine) {
    return std::ranges::any_of(other.way, [&](Vec3 his) { return Vec3::Distance(mine, his) < kClearance; });
  });
}

std::optional<RightOfWay::Passage> RightOfWay::FindPassage(Driver& driver) const {
  const vehicles::TrafficVehicleMotor* motor = driver.OwnsVehicle() ? driver.Motor() : nullptr;
  if (!motor || !motor->Route()) return std::nullopt;
  const vehicles::TrafficRoute& route = *motor->Route();
  const float here = motor->Distance();
  const Vec3 place = route.PositionAt(here);

  Passage passage{driver};
  float middle = vehicles::kUnlimited;  // along the route
  for (Vec3 crossing : _crossings) {
    float there = 0;
    if ((crossing - place).SqrLength() < kLookAhead * kLookAhead &&
        route.TryProjectWindow(crossing, here - kTail, here + kLookAhead, kThrough, there) &&
        there < middle) {
      middle = there;
      passage.crossing = crossing;
    }
  }
  if (middle == vehicles::kUnlimited) return std::nullopt;

  auto fromMiddle = [&](float distance) {
    return Vec3::Distance(route.PositionAt(distance), passage.crossing);
  };
  float line = middle;
  while (line > 0 && fromMiddle(line) < kLine) line -= kWayStep / 3;
  const vehicles::TrafficRouteSample atLine = route.Evaluate(line);
  passage.line = atLine.Position;
  passage.heading = atLine.Forward;
  passage.toLine = line - here;
  for (float distance = std::max(line, here - kTail); distance < middle + kLine; distance += kWayStep) {
    if (fromMiddle(distance) < kInside) passage.way.push_back(route.PositionAt(distance));
  }
  return passage;
}

bool RightOfWay::MustWait(const Passage& passage, std::span<const Passage> earlier) const {
  const float now = engine::TheClock().Time();
  return std::ranges::any_of(earlier, [&](const Passage& other) {
    if (other.crossing != passage.crossing) return false;
    if (Vec3::Dot(other.heading, passage.heading) > kSameArm)
      return !other.goesSince;  // he queues behind him
    return now - other.goesSince.value_or(now) < kLongestTurn && passage.Meets(other);
  });
}

// Who drives before it is quicker out of its way beyond the crossing than here.
bool RightOfWay::LetsThrough(const Passage& passage, std::span<const Siren> sirens) const {
  const vehicles::VehicleMotionState motion = passage.driver->Motion();
  const float speed = motion.Speed();
  if (passage.toLine - kTooLate < speed * speed / (2 * kBraking)) return false;
  const Vec3 forward = motion.Rotation.Forward();
  bool comesAcross = false;
  for (const Siren& siren : sirens) {
    const bool goesHisWay = siren.GoesTheWayOf(forward);
    if (goesHisWay && siren.ComesTo(motion.Position)) return false;
    comesAcross |= !goesHisWay && siren.ComesTo(passage.crossing, kClearsIt);
  }
  return comesAcross;
}

void RightOfWay::Update(std::span<Driver* const> drivers, std::span<const Siren> sirens) {
  std::vector<Passage> coming;
  for (Driver* driver : drivers) {
    driver->WaitAt(std::nullopt);
    std::optional<Passage> passage = FindPassage(*driver);
    if (!passage || (driver->IsHeldBack() && passage->toLine > kTooLate)) continue;  // he lets the others go
    if (LetsThrough(*passage, sirens)) {
      driver->WaitAt(passage->line);
      continue;
    }
    coming.push_back(std::move(*passage));
  }

  // Those who had a place keep it; the others follow, the nearest first.
  std::vector<Passage> order;
  for (const Passage& before : _passages) {
    auto same = std::ranges::find_if(coming, [&](const Passage& passage) {
      return passage.driver.Get() == before.driver.Get() && passage.crossing == before.crossing;
    });
    if (same == coming.end()) continue;
    same->goesSince = before.goesSince;
    order.push_back(std::move(*same));
    coming.erase(same);
  }
  std::ranges::stable_sort(coming, {}, &Passage::toLine);
  const auto stillFar = std::ranges::find_if(coming, [](const Passage& p) { return p.toLine > kArrives; });
  std::move(coming.begin(), stillFar, std::back_inserter(order));
  _passages = std::move(order);

  for (size_t i = 0; i < _passages.size(); ++i) {
    Passage& passage = _passages[i];
    if (passage.goesSince) {
      if (passage.driver->WaitsForPerson()) *passage.goesSince += kInterval;  // he is not stuck
      continue;
    }
    if (passage.toLine > kTooLate && MustWait(passage, std::span(_passages).first(i))) {
      passage.driver->WaitAt(passage.line);
    } else {
      passage.goesSince = engine::TheClock().Time();
    }
  }
  // Those at the back of a long queue must know what it waits for, or they would try to get round it.
  for (const Passage& passage : std::span(stillFar, coming.end())) {
    if (MustWait(passage, _passages)) passage.driver->WaitAt(passage.line);
  }
}

}  // namespace npc
