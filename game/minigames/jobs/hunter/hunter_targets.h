#pragma once
// The portraits of the criminals of a hunt, each with his health.

#include "engine/ui/make.h"
#include "game/core/base/forward.h"

namespace ui {
class AbstractRunnable;
class AnimatedSlider;
}  // namespace ui

namespace minigames {

struct HunterOrderTarget;

class HunterCharacterItem : public engine::Component {
 public:
  static engine::make::Element Make(int number);
  void Init(const core::SpriteReference& icon);  // alive and whole
  void SetHealth(float health);                  // 0 to 1

 private:
  void OnHealthChanged(float value);

  engine::Ref<engine::Image> _characterImage;
  engine::Ref<ui::AnimatedSlider> _healthSlider;
  engine::Ref<engine::Node> _deadImage;
  engine::Ref<ui::AbstractRunnable> _deadTrigger, _damageTrigger;
  bool _deadTriggered = false;
};

class HunterTargets : public engine::Component {
 public:
  static constexpr int kPortraits = 5;
  static engine::make::Element Make();
  void ActivateItems(const std::vector<const HunterOrderTarget*>& targets);
  void UpdateHealth(int index, float health);  // nothing for one who has no portrait

 private:
  std::vector<HunterCharacterItem*> _items;
};

}  // namespace minigames
