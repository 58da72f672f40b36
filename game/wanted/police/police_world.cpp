/*
 * Small helpers for the police: one reads the player's position from whatever transform moves him,
 * one gives a unit its map icon unless it has one, one repacks the lane settings, and one picks a
 * random place to search.
 */
#include "game/wanted/police/police_world.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/map/targets/map_entity.h"
#include "game/player/player_handler.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

using engine::Vec3;

Vec3 PoliceWorld::PlayerPosition() const { return player.GetMovingTransform()->Position(); }

void GiveMapIcon(engine::Node& unit, const char* icon) {
  if (!unit.GetComponent<map::MapEntityVisibility>()) map::AddMapEntity(unit, icon);
}

npc::WaypointSettings LaneOf(const WantedSettings& settings) {
  return {settings.vehicleWaypointDeviationChance, settings.vehicleMaxWaypointDeviation,
          settings.vehicleHalfRoadWidth};
}

Vec3 GuessWhereHeWent(Vec3 from, Vec3 forward, Vec3 lastSeen) {
  constexpr float kSearchGuessAngle = 200, kSearchGuessDistance = 50;  // degrees from side to side; m
  Vec3 onward = (lastSeen - from).Flat();
  // Somebody who already stands at lastSeen has no direction of travel to normalize, so the way he
  // faces is used.
  if (onward.SqrLength() <= 0) onward = forward;
  // This gives up to 100 degrees to either side, and 25 to 50 m past lastSeen.
  const float turn = engine::TheRandom().Range(-kSearchGuessAngle / 2, kSearchGuessAngle / 2);
  const float distance = engine::TheRandom().Range(kSearchGuessDistance / 2, kSearchGuessDistance);
  return lastSeen + engine::Quat::Yaw(turn) * onward.Normalized() * distance;
}

}  // namespace wanted
