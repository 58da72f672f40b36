#pragma once
// An animation that a screen can run without knowing what it moves. shows.h has the usual ones ready.

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace ui {

struct AnimationEvents {
  engine::Event<> onStarted, onComplete, onStopped;
};

class AbstractRunnable : public engine::Component {
 public:
  AnimationEvents& Events() { return _events; }

  // Both at once, and without an event.
  virtual void SetStartState() = 0;
  virtual void SetFinishState() = 0;
  // A run that is under way goes on beside the new one; see AniShorts::Restart.
  virtual void Run() = 0;
  virtual void Stop() = 0;  // where it is
  virtual bool InProgress() const = 0;

 private:
  AnimationEvents _events;
};

struct AniShorts {
  // What is not seen jumps to its end.
  static void RunOrForce(AbstractRunnable& runnable);
  static void Restart(AbstractRunnable& runnable);
};

// Runs an animation whenever its own node is switched on.
class AniAutoPlayer : public engine::Component {
 public:
  explicit AniAutoPlayer(AbstractRunnable& animation, bool useOnDisable = true)
      : universalAnimation(animation), useOnDisable(useOnDisable) {}
  engine::Ref<AbstractRunnable> universalAnimation;
  bool useOnDisable;  // stops it when the node is switched off

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace ui
