#pragma once

#include <functional>

#include "engine/ui/make.h"

namespace vehicles {

// Beside the button of a way out. A tap is enough on the ground; high up a finger must stay on it until a ring has closed,
// or a slip would throw him out. Keys are pressed on purpose.
class WayOut : public engine::Component, public engine::PointerHandler {
 public:
  static constexpr float kHold = 0.6f;  // seconds
  static engine::make::Element Make(engine::make::Element button, float size, std::function<bool()> isHighUp,
                                    std::function<void()> leave);

  WayOut(std::function<bool()> isHighUp, std::function<void()> leave)
      : _isHighUp(std::move(isHighUp)), _leave(std::move(leave)) {}
  void OnCreated() override;
  void OnPointerDown(const engine::Pointer& pointer) override;
  void OnPointerUp(const engine::Pointer& pointer) override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  void OnClick();

  std::function<bool()> _isHighUp;
  std::function<void()> _leave;
  engine::Ref<engine::Image> _ring;
  float _held = -1;  // seconds; -1: no finger is on it
  int _liftedInFrame = -1;
};

}  // namespace vehicles
