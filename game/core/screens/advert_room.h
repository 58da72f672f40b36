#pragma once
// At the top of the screen an advert may stand. Only what lies in the middle there makes room for it; the corners keep
// their places. ScreenPlan puts this on everything that it places at the top.

#include "engine/scene/component.h"

namespace core {

class AdvertRoom : public engine::Component {
 public:
  static inline float Pixels = 0;  // that the advert takes now; the display keeps it up to date
  void OnEnabled() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  float _given = 0;  // units
};

}  // namespace core
