#pragma once
// Components that only say something about their object by being there.

#include <algorithm>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace scene {

// Takes no damage, and mostly nothing below it does either.
class Immortal : public engine::Component {};
// The player can't pick it up.
class NotGrabbable : public engine::Component {};
// He holds its button for some seconds, and has to look at it all the while.
class TakenSlowly : public engine::Component {};
// Somebody whom things that hit him don't hurt.
class PhysicalDamageImmunity : public engine::Component {};
// Weapon hits don't push it.
class WeaponPhysicalHitImmunity : public engine::Component {};
// It stays where it is when the ground below it is unloaded, so that may go.
class NeedsNoGround : public engine::Component {};
// Takes along the player who stands on it.
class Platform : public engine::Component {};

// What it is, as quests ask for it.
class TagsBinder : public engine::Component {
 public:
  explicit TagsBinder(std::vector<std::string> tags = {}) : tags(std::move(tags)) {}
  std::vector<std::string> tags;
  bool Contains(const std::string& tagName) const {
    return std::find(tags.begin(), tags.end(), tagName) != tags.end();
  }
};

}  // namespace scene
