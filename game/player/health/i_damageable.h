#pragma once

namespace player {

// Marks what the crosshair shows as something to hit.
class IDamageable {
 public:
  virtual ~IDamageable() = default;
  virtual bool IsWorthAShot() const { return true; }
};

}  // namespace player
