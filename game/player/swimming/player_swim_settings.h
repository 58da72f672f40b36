#pragma once

namespace engine {
class Archive;
}

namespace player {

// Metres, seconds and degrees.
struct PlayerSwimSettings {
  float chestHeightRatio = 0.35f;  // of the way from his middle to his top; he swims when the water is there
  float exitMargin = 0.3f;         // and until it is so far below
  float surfaceOffset = 0.15f;     // his chest floats so far above the surface
  float swimSpeed = 8, driftSpeed = 1.5f;  // the second upwards, without any input
  float headHeightRatio = 0.9f;            // where there is no camera to ask
  float headExitMargin = 0.3f;
  float enterBlendDuration = 0.35f;  // from the speed that he came with
  float climbProbeDistance = 0.6f, maxClimbHeight = 1.5f, climbSpeed = 4;
  float diveThresholdAngle = 20;     // looking further down he dives
  float splashForwardOffset = 2.5f;  // where he sees his foam
  void Fields(engine::Archive& a);
};

}  // namespace player
