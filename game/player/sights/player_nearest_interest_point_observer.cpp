/*
 * Each frame, picks the closest of the points of interest that are switched on and within their
 * own show distance, and hands it to the listeners. The points are gathered from the containers
 * once, at construction; each update then measures them against the player's position.
 */
#include "game/player/sights/player_nearest_interest_point_observer.h"

#include <limits>

#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace player {

PlayerNearestInterestPointObserver::PlayerNearestInterestPointObserver(
    PlayerHandler& playerHandler, const std::vector<PointsOfInterestContainer*>& containers)
    : _playerHandler(playerHandler) {
  for (const PointsOfInterestContainer* container : containers) {
    for (PointOfInterest* point : container->Items()) _points.push_back(point);
  }
}

void PlayerNearestInterestPointObserver::UpdatePoint() {
  const engine::Node* player = _playerHandler.GetMovingTransform();
  if (!player) return;
  // Starts at the largest float so that the first point to qualify wins; if none does, Point stays
  // null and the listeners are told that.
  PointOfInterestArgs nearest{std::numeric_limits<float>::max()};
  for (const auto& point : _points) {
    if (!point || !point->Enabled || !point->IsActive()) continue;
    engine::Vec3 way = point->GetNode().Position() - player->Position();
    // Tests the largest offset on a single axis, so the range is a cube: with a ShowDistance of
    // 50, a point 40 m off along both x and z still counts, though it is about 57 m away.
    if (std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)}) > point->Data.ShowDistance) continue;
    if (float distance = way.Length(); distance < nearest.Distance) nearest = {distance, point.Get()};
  }
  OnChanged(nearest);
}

static const scene::SceneObject<PlayerNearestInterestPointObserver> row(
    "PlayerNearestInterestPointObserver", [](scene::GamePlayHandler& game) {
      return std::make_unique<PlayerNearestInterestPointObserver>(
          *game.PlayerHandler, scene::GameObjects::GetSceneObjects<PointsOfInterestContainer>());
    });

}  // namespace player
