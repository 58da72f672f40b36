#pragma once
// The player's own mark. It is never registered: the map adds it by itself.

#include "game/map/targets/radar_target.h"

namespace player {
class PlayerHandler;
}  // namespace player

namespace map {

class RadarPlayerTarget : public engine::Tracked, public IRadarTarget {
 public:
  RadarPlayerTarget(player::PlayerHandler& player, const RadarPlaceIconData* icon)
      : _player(player), _icon(icon) {}
  const RadarPlaceIconData* Icon() const override { return _icon; }
  engine::Vec3 Position() const override;
  engine::Quat Rotation() const override;
  float Size() const override;
  bool IsAvailable() const override;
  bool IsInteractable() const override { return true; }

 private:
  player::PlayerHandler& _player;
  const RadarPlaceIconData* _icon;
};

}  // namespace map
