#pragma once
// Screens are 1080 units high, and at least 1440 wide. What has no room on the longest or the narrowest asks here.
//
//   make::IconButton("Skins", "skin").Component<core::SpotByLength>(kUsual, kOnLongPhone)

#include "game/core/screens/screen_plan.h"

namespace core {

bool IsLongPhone();     // it is low: 960 units
bool IsNarrowScreen();  // about 4:3; between the radar's column and the buttons lie 540 units

// On a layer with what thumbs hold, in the lower corners. A tablet is larger than a phone, but hands are not: there all of it
// is drawn smaller, and so lies as near to the edges.
class SizedForThumbs : public engine::Component {
 public:
  static float Scale();
  void OnEnabled() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  engine::Vec2 _room;
  float _scale = 1;
};

class SpotByLength : public engine::Component {
 public:
  SpotByLength(const ScreenSpot& usual, const ScreenSpot& onLongPhone)
      : _usual(usual), _onLongPhone(onLongPhone) {}
  void OnEnabled() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  ScreenSpot _usual, _onLongPhone;
  int _isLong = -1;  // not looked yet
};

}  // namespace core
