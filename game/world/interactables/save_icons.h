#pragma once
// The turning icons that save the game. Each stands beside a trigger, and its icon jumps when the save is written.

#include <optional>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/screens/subscriptions.h"

namespace ui {
class AniWorldIcon;
}

namespace world {

class SavingIcon : public engine::Component {
 public:
  static constexpr float SavingExpireTime = 3;  // seconds before it saves again
  void OnDisabled() override { _listening.Clear(); }

 protected:
  SavingIcon(int worldId, ui::AniWorldIcon& iconAnimation);

  void ListenTo(engine::Event<>& saved);
  bool IsResting() const;
  void BeginSave(const char* advertPlacement);

  const int _worldId;

 private:
  engine::Ref<ui::AniWorldIcon> _iconAnimation;
  core::Subscriptions _listening;
  std::optional<float> _lastTime;
  bool _isTouched = false;
};

// Makes the respawn point of its id the place where the player begins.
class InteractiveSaveIcon : public SavingIcon {
 public:
  InteractiveSaveIcon(int worldId, ui::AniWorldIcon& iconAnimation) : SavingIcon(worldId, iconAnimation) {}
  void OnEnabled() override;
  void OnTriggerEnter(engine::Collider& other) override;
};

// The garage of its id keeps the kind of vehicle that he drives into it.
class InteractiveGarageIcon : public SavingIcon {
 public:
  InteractiveGarageIcon(int worldId, ui::AniWorldIcon& iconAnimation) : SavingIcon(worldId, iconAnimation) {}
  void OnEnabled() override;
  void OnTriggerEnter(engine::Collider& other) override;
};

}  // namespace world
