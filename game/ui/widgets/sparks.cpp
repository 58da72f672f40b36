/*
 * Draws bursts of crossed needles that fly out, sink and shrink. Play adds a burst and starts a
 * tween that advances its age; Draw places the stars from that age alone, and the tween's end
 * removes the burst. Several bursts can overlap.
 */
#include "game/ui/widgets/sparks.h"

#include "engine/engine.h"
#include "engine/ui/box.h"
#include "engine/ui/pictures/painter.h"

namespace ui {

using engine::Vec2;

void Sparks::Play() {
  // The number of bursts in flight becomes the turn in radians, so a second one is rotated against
  // the first. The list and the tween share the object.
  auto burst = std::make_shared<Burst>(Burst{GetBox().Position(), float(_bursts.size())});
  _bursts.push_back(burst);
  engine::TheTweens().Run(this, [burst](float age) { burst->age = age; },
                          {.duration = lifeTime, .ease = engine::ease::Linear, .onComplete = [this, burst] {
                             std::erase(_bursts, burst);
                           }});
}

void Sparks::Draw(engine::Painter& painter, engine::Rect area) {
  constexpr float kGoldenAngle = 2.39996f;  // spreads any number of them evenly, and never in a pattern
  constexpr float kFall = 0.35f, kWaist = 0.28f;
  std::vector<engine::UiPoint> points;
  for (auto& burst : _bursts) {
    float age = burst->age;
    // Subtracting the present position cancels the box's movement, so a burst stays where it
    // began.
    Vec2 middle = area.Center() + burst->from - GetBox().Position() - Vec2(0, reach * kFall * age * age);
    for (int i = 0; i < count; ++i) {
      float angle = burst->turn + float(i) * kGoldenAngle, share = float(i + 1) / float(count);
      Vec2 way(std::cos(angle), std::sin(angle));
      // With a reach of 160 and 16 stars, the first ends 70 units out and the last 160.
      Vec2 at = middle + way * (reach * engine::Lerp(0.4f, 1, share) * engine::ease::OutStrong(age));
      Vec2 arm = way * (size * engine::Lerp(1.2f, 0.6f, share) * (1 - age * age));
      engine::Color tint = engine::Color::Lerp(color, {}, float(i % 3) * 0.3f);
      // Two crossed needles.
      for (Vec2 along : {arm, Vec2(-arm.y, arm.x)}) {
        Vec2 across = Vec2(-along.y, along.x) * kWaist;
        for (Vec2 corner : {along, across, -across, -along, across, -across})
          points.push_back({at + corner, {}, tint});
      }
    }
  }
  painter.Triangles(points, nullptr);
}

}  // namespace ui
