#pragma once
// What drives one button of a screen on behalf of a feature: its badge, its time left, what a press opens.

#include <memory>

namespace ui {

class ButtonPresenter {
 public:
  virtual ~ButtonPresenter() = default;
  virtual void Dispose() = 0;
};
// Empty when the feature has nothing to show; it has hidden the view then.
using ButtonPresenterPtr = std::unique_ptr<ButtonPresenter>;

}  // namespace ui
