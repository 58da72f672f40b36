#pragma once

#include "engine/scene/component.h"

namespace core {

// On what comes up by itself where thumbs are at work: for a moment they go through it, and press nothing that he has not
// seen. Who goes on tapping has not seen it yet.
class NewToFingers : public engine::Component {
 public:
  explicit NewToFingers(float seconds = 0.85f, bool untilHeRests = true)
      : _seconds(seconds), _untilHeRests(untilHeRests) {}
  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;
  bool IsNew() const;

 private:
  const float _seconds;
  const bool _untilHeRests;
  float _since = 0, _tapped = 0;  // unscaled
};

}  // namespace core
