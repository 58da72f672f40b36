#pragma once

#include "engine/base/event.h"

namespace engine {
class Node;
}

namespace scene {

// Everything that has health and can be damaged.
class IDamage {
 public:
  virtual ~IDamage() = default;
  engine::Event<> OnDead, OnDamaged, OnReset;

  virtual engine::Node* GetOwnerTransform() = 0;
  virtual void SetImmortal(bool immortal) = 0;
  virtual engine::Node* GetLastAttacker() const = 0;  // null when there is none, or it is gone
  virtual int GetHealth() const = 0;
  virtual int GetMaxHealth() const = 0;
  virtual float GetHealthPercent() const = 0;  // 0 to 1
  // True when it did harm.
  virtual bool DoDamage(int amount, engine::Node* attacker, bool criticalHit) = 0;
  virtual bool IsDead() const = 0;
  virtual void ResetHealth() = 0;
};

}  // namespace scene
