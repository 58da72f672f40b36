#pragma once

namespace player {

// Marks what the crosshair shows as something to hit.
class IDamageable {
 public:
  virtual ~IDamageable() = default;
  virtual bool IsWorthAShot() const { return true; }
  // Fights him, or is what a mission or a job asks him to beat.
  virtual bool IsFoe() const { return false; }
};

}  // namespace player
