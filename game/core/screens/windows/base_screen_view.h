#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace core {

class IScreenView {
 public:
  virtual ~IScreenView() = default;
  engine::Event<> OnShowEvent;
  engine::Event<bool> OnHideEvent;  // true: hidden; false: destroyed
  virtual void Show() = 0;
  virtual void Hide() = 0;
};

// The object that holds a window's controls. What the window does stands in its presenter
// (screen_presenters.h).
class BaseScreenView : public engine::Component, public IScreenView {
 public:
  bool IsValid() const;  // not being destroyed
  void Show() final;
  void Hide() final;
  void OnDestroyed() override;
};

}  // namespace core
