#pragma once
// Something that happens when a step starts, and when it ends. The step waits for the start before it goes on.

#include "game/story/tutorial/parts/cues.h"

namespace story {

class TutorialStepData;

class TutorialAction : public TutorialPart {
 public:
  virtual engine::Task<> HandleStepStart(const TutorialStepData* step);
  virtual engine::Task<> HandleStepEnd();
  void Fields(engine::Archive& a) override { a("onStart", _onStartEvent)("onEnd", _onEndEvent); }

 protected:
  static engine::Task<> Done() { return engine::Task<>::Done(); }
  void FireStart() { Invoke(_onStartEvent, *this); }
  void FireEnd() { Invoke(_onEndEvent, *this); }

 private:
  Cues _onStartEvent, _onEndEvent;
};

// One that waits for nothing: it does its work right after its cues.
class InstantAction : public TutorialAction {
 public:
  engine::Task<> HandleStepStart(const TutorialStepData* step) final;
  engine::Task<> HandleStepEnd() final;

 protected:
  virtual void AtStart(const TutorialStepData* step) = 0;
  virtual void AtEnd() {}
};

}  // namespace story
