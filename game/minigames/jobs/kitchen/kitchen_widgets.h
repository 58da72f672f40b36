#pragma once
// The recipe and the oven's gauge on the cook's display.

#include "engine/ui/make.h"
#include "game/core/base/forward.h"

namespace ui {
class AbstractRunnable;
class AnimatedSlider;
}  // namespace ui

namespace minigames {

class KitchenCookingInfo;
struct KitchenOrderRecipe;

class KitchenIngredientItem final : public engine::Component {
 public:
  enum class State { Normal, Current, Complete };  // not yet due, the one to put on now, done

  static engine::make::Element Make();
  void Init(const core::SpriteReference& icon);
  void SetNormalState() { SetState(State::Normal); }
  void SetCurrentState() { SetState(State::Current); }
  void SetCompleteState() { SetState(State::Complete); }
  State GetState() const { return _state; }

 private:
  void SetState(State state);

  engine::Ref<ui::AbstractRunnable> _changed;
  State _state = State::Normal;
};

class KitchenRecipe final : public engine::Component {
 public:
  static engine::make::Element Make();
  void Init(const KitchenOrderRecipe& recipe);
  void Complete(int index);

 private:
  std::vector<KitchenIngredientItem*> _shown;
};

class KitchenCookingSlider final : public engine::Component {
 public:
  static engine::make::Element Make();
  void Init(const KitchenCookingInfo& cookingInfo);  // lays the bands over the bar
  void ResetSlider();
  void UpdateSlider(const std::string& title, float value);
  void UpdateStage(const std::string& title);  // a new title draws the eye

 private:
  engine::Ref<engine::Label> _stageTitle;
  engine::Ref<ui::AnimatedSlider> _slider;
  engine::Ref<ui::AbstractRunnable> _stageUpdatedTrigger;
  std::string _lastStageTitle;
};

}  // namespace minigames
