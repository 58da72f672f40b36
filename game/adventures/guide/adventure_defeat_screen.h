#pragma once
// Whoever falls on an island chooses: go on, or leave it. A bar shows how long he may think.

#include <functional>
#include <string>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class Canvas;
class Slider;
class Label;
}  // namespace engine

namespace adventures {

class AdventureDefeatScreen : public engine::Component {
 public:
  static constexpr float TimeToChoose = 3.1f;  // seconds, as long as the banner of a death

  static AdventureDefeatScreen& Build(engine::Node& node);

  void Show(const std::string& title, const std::string& continueLabel, const std::string& exitLabel,
            std::function<void()> onContinue, std::function<void()> onExit);
  void Continue() { Choose(_onContinue); }
  void Exit() { Choose(_onExit); }
  void ChooseDefault();
  void Hide();
  bool IsOpen() const;

 private:
  void Choose(const std::function<void()>& choice);
  void SetShown(bool shown);

  engine::Ref<engine::Canvas> _canvas;
  engine::Ref<engine::Label> _title, _continueLabel, _exitLabel;
  engine::Ref<engine::Slider> _time;
  engine::Tween _timeTween;
  std::function<void()> _onContinue, _onExit;
};

}  // namespace adventures
