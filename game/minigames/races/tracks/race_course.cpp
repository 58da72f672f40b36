/*
 * Turns the line of a race into long boxes lying over the road, then lets go of the ambient cars
 * inside them and reserves the same boxes, handing the reservation to the caller.
 */
#include "game/minigames/races/tracks/race_course.h"

#include "engine/scene/node.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"

namespace minigames {

using core::SpawnVolume;
using engine::Quat;
using engine::Vec3;

std::vector<SpawnVolume> RaceCourse::Boxes(const RaceRoute::Path& points) {
  constexpr float kStraight = 0.02f, kHalfHeight = 3;  // metres off the line for each metre of it; metres
  std::vector<SpawnVolume> boxes;
  for (size_t first = 0; first + 1 < points.size();) {
    size_t last = first + 1;
    const Vec3 way = (points[last] - points[first]).Normalized();
    // Compared with the first stretch of the box, not the one before, so a gentle bend cannot add
    // up unnoticed. A difference of 0.02 between unit directions is a turn of about 1.1 degrees.
    while (last + 1 < points.size() &&
           Vec3::Distance((points[last + 1] - points[last]).Normalized(), way) < kStraight)
      ++last;
    const Vec3 length = points[last] - points[first];
    if (length.Length() > kStraight) {
      boxes.push_back({.Center = (points[first] + points[last]) / 2,
                       .Extents = {kHalfWidth, kHalfHeight, length.Length() / 2},
                       .Rotation = Quat::LookRotation(length)});
    }
    // The next box begins at the point where this one ended, which leaves no gap along the line.
    first = last;
  }
  return boxes;
}

npc::SpawnAreaReservations::Reservation RaceCourse::Clear(const RaceRoute::Path& points,
                                                          npc::SpawnManager& spawns,
                                                          const engine::Node* kept) {
  const std::vector<SpawnVolume> boxes = Boxes(points);
  spawns.Car.ReleaseAmbientIn(boxes,
                              [&](npc::CarUnit& car) { return !kept || !kept->IsBelow(*car.Transform()); });
  return spawns.Areas.Reserve(boxes);
}

}  // namespace minigames
