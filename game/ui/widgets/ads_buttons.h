#pragma once
// Buttons that lead to an advert.

#include "engine/ui/make.h"

namespace ui {

class AbstractRunnable;

class AdsNavigationButton : public engine::Component {
 public:
  static engine::make::Element Make(std::string name, std::string text);
  engine::Event<> OnClickedEvent;
  void Show() { GetNode().SetActive(true); }
  void Hide() { GetNode().SetActive(false); }
};

// Counts the adverts that were watched, and blocks itself while none is ready.
class AdsCounterButton : public AdsNavigationButton {
 public:
  static constexpr float CheckDuration = 1;  // seconds
  static engine::make::Element Make(std::string name);

  void SetCounter(int current, int total);  // without a total the text stays
  void OnEnabled() override { Check(); }
  void OnDisabled() override { SetBlocked(false); }
  void OnUpdate() override;

 private:
  void Check();
  void SetBlocked(bool blocked);

  engine::Ref<engine::Node> _blocker;
  engine::Ref<AbstractRunnable> _blockerRunnable;
  bool _isBlockerVisible = false;
  float _timer = 0;
};

}  // namespace ui
