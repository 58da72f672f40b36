#pragma once
// The portraits of the criminals of a hunt, each with his health.

#include "engine/ui/make.h"

namespace ui {
class AbstractRunnable;
class AnimatedSlider;
}  // namespace ui

namespace minigames {

class HunterCharacterItem : public engine::Component {
 public:
  static engine::make::Element Make(int number);
  void Init();                   // alive and whole
  void SetHealth(float health);  // 0 to 1

 private:
  void OnHealthChanged(float value);

  engine::Ref<ui::AnimatedSlider> _healthSlider;
  engine::Ref<engine::Node> _deadImage;
  engine::Ref<ui::AbstractRunnable> _deadTrigger, _damageTrigger;
  bool _deadTriggered = false;
};

class HunterTargets : public engine::Component {
 public:
  static constexpr int kPortraits = 5;
  static engine::make::Element Make();
  void ActivateItems(int count);
  void UpdateHealth(int index, float health);  // nothing for one who has no portrait

 private:
  std::vector<HunterCharacterItem*> _items;
};

}  // namespace minigames
