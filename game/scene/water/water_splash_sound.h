#pragma once
// The one voice of all splashes in the scene.

#include "engine/math/vec.h"

namespace scene {

struct WaterSplashSoundSettings;

class WaterSplashSound {
 public:
  static void Set(const WaterSplashSoundSettings* settings);  // null: silent
  static void Clear();
  static void Play(engine::Vec3 position, float strength);  // 0: half as loud as 1
};

}  // namespace scene
