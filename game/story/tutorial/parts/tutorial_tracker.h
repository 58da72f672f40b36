#pragma once
// A tracker watches for one thing, and reports it once for each Track. A data provider turns something in the scene
// into a value that trackers and statements can read.

#include "engine/base/event.h"
#include "game/story/tutorial/parts/tutorial_part.h"

namespace story {

class TutorialTracker : public TutorialPart {
 public:
  engine::Event<TutorialTracker&> OnCompletedEvent;

  bool Completed() const { return _completed; }  // until the next Track

  virtual void Track() {
    if (!std::exchange(_tracking, true)) _completed = false;
  }
  virtual void Stop() {}
  virtual void Complete() {
    if (!std::exchange(_tracking, false)) return;
    _completed = true;
    OnCompletedEvent(*this);
  }

  void OnUpdate() override {
    if (_tracking) Tick();
  }

 protected:
  virtual void Tick() {}

 private:
  bool _tracking = false, _completed = false;
};

template <class T>
class TrackerDataProvider : public TutorialPart {
 public:
  engine::Event<T> OnValueChangedEvent;  // also when it is the same

  T Value() const { return _value; }
  void SetValue(T value) {
    _value = value;
    OnValueChangedEvent(value);
  }

 private:
  T _value{};
};

// The base of those that count.
class TrackerNumericDataProvider : public TrackerDataProvider<int> {};

}  // namespace story
