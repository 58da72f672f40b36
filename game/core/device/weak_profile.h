#pragma once
// Decides once per run whether the device is weak, for those who then spend less. A file named "weak_profile" in the
// data folder makes any device a weak one.

namespace core {

class WeakProfile {
 public:
  static bool IsActive();
  static bool Forced();
  static int ClampQualityLevel(int level);
  static int ScaleAmbientLimit(int limit);
  // Sets the lowest quality on a weak device, and logs what was decided.
  static void ApplyAtStartup();
  // The next use decides anew.
  static void Reset();
};

}  // namespace core
