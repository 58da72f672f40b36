#include "game/map/targets/radar_player_target.h"

#include "engine/scene/node.h"
#include "game/map/targets/radar_place_data.h"
#include "game/player/player_handler.h"

namespace map {

engine::Vec3 RadarPlayerTarget::Position() const {
  return IsAvailable() ? _player.GetMovingTransform()->Position() : engine::Vec3();
}
engine::Quat RadarPlayerTarget::Rotation() const {
  return IsAvailable() ? _player.GetMovingTransform()->Rotation() : engine::Quat();
}
float RadarPlayerTarget::Size() const { return _icon ? _icon->Size : 0; }
bool RadarPlayerTarget::IsAvailable() const { return _player.GetMovingTransform() != nullptr; }

}  // namespace map
