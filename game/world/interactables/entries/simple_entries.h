#pragma once
// Entries of one button that act on the spot. Each stands beside an InteractiveMenu of the type SimpleInteraction.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/world/interactables/menu_entries.h"

namespace engine {
class FeedbackPlayer;
}

namespace world {

// One whose button always says the same.
class TitledInteraction : public engine::Component, public ISimpleInteraction {
 public:
  std::string GetButtonText() const override;

 protected:
  explicit TitledInteraction(core::WordIDs title) : _title(title) {}

 private:
  core::WordIDs _title;
};

class CinematicInteraction : public TitledInteraction {
 public:
  CinematicInteraction(core::WordIDs button, core::Cinematic cinematic)
      : TitledInteraction(button), _cinematic(cinematic) {}
  void Interact() override;

 private:
  core::Cinematic _cinematic;
};

class EffectInteraction : public TitledInteraction {
 public:
  EffectInteraction(core::WordIDs title, core::EffectName effect)
      : TitledInteraction(title), _effect(effect) {}
  engine::Event<> onUsed;
  void Interact() override;

 private:
  core::EffectName _effect;
};

// Tells him how much he has gained.
void HealPlayer(int health, engine::Vec3 place, core::EffectName effect);

// Used up by one use.
class HealInteraction : public TitledInteraction {
 public:
  HealInteraction(core::WordIDs title, int health, core::EffectName effect)
      : TitledInteraction(title), _health(health), _effect(effect) {}
  void Interact() override;

 private:
  int _health;
  core::EffectName _effect;
};

class SwitcherEventInteraction : public TitledInteraction {
 public:
  SwitcherEventInteraction(core::WordIDs title, bool defaultState)
      : TitledInteraction(title), _state(defaultState) {}
  engine::Event<> turnOnEvent, turnOffEvent;
  void Interact() override;

 private:
  bool _state;
};

// A weapon to keep. Whoever owns it already only takes it into his hands.
class WeaponInteraction : public engine::Component, public ISimpleInteraction {
 public:
  explicit WeaponInteraction(state::WeaponObject& weapon) : _weapon(weapon) {}

  core::WordIDs interactText = core::kEmptyWord, lockedText = core::kEmptyWord;
  int ammoCount = 10;
  engine::Ref<engine::FeedbackPlayer> lockedFeedback;

  void Lock() { _isLocked = true; }
  void UnLock() { _isLocked = false; }
  std::string GetButtonText() const override;
  void Interact() override;

 private:
  state::WeaponObject& _weapon;
  bool _isLocked = false;
};

}  // namespace world
