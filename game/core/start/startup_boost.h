#pragma once
// Lets the start take what the device has: faster background loading, no vertical sync, 60 frames a second. The
// player's settings come back when the first scene shows, when the start fails, or after 20 seconds.

namespace core {

class StartupBoost {
 public:
  static void Begin();
  static void End();  // only the first call after Begin acts
  // Applied at once, or by End while the boost is on.
  static void SetTargetFrameRate(int frameRate);
  static bool IsActive();
};

}  // namespace core
