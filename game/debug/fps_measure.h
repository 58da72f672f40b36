#pragma once
// A frame counter in the lower left corner. It shows the rate of the last moment, the average, or both.

#include <string>

#include "engine/data/enum.h"
#include "engine/scene/component.h"
#include "engine/ui/text/label.h"

namespace debug {

class FpsMeasure : public engine::Component {
 public:
  enum class Modes { Instant, MovingAverage, InstantAndMovingAverage };
  float updateInterval = 0.3f;  // s
  Modes mode = Modes::InstantAndMovingAverage;

  static const std::string& GetCounterValue(int value);  // "07", up to "300"
  static bool IsShown();
  static void ShowCounter(bool shown);

  void OnStarted() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::Label> _text;
  float _sum = 0, _timeLeft = 0;
  int _frames = 0, _currentFPS = 0, _readings = 0, _average = 0;
};

}  // namespace debug
