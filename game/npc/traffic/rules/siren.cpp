#include "game/npc/traffic/rules/siren.h"

#include <algorithm>
#include <cmath>

namespace npc {

using engine::Vec3;

namespace {

constexpr float kMoving = 3, kFastest = 20;  // m/s
constexpr float kHeard = 30;                 // m, and its way in the given time on top
constexpr float kStreet = 8;                 // m to each side of its way
constexpr float kStorey = 3;                 // m; it is on a bridge, or under it
constexpr float kSameWay = 0.8f;             // cosine

}  // namespace

bool Siren::IsUnderWay() const { return velocity.Length() > kMoving; }

bool Siren::ComesTo(Vec3 there, float seconds) const {
  if (!IsUnderWay()) return false;
  const Vec3 heading = velocity.Flat().Normalized(), way = there - place;
  const float ahead = Vec3::Dot(way, heading),
              reach = kHeard + std::min(velocity.Length(), kFastest) * seconds;
  return ahead > 0 && ahead < reach &&
         std::fabs(Vec3::Dot(way, Vec3::Cross(Vec3::Up(), heading))) < kStreet && std::fabs(way.y) < kStorey;
}

bool Siren::GoesTheWayOf(Vec3 heading) const { return Vec3::Dot(heading, velocity.Normalized()) > kSameWay; }

}  // namespace npc
