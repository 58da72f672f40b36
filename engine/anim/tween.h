#pragma once
// Values that move by themselves.
//
//   TheTweens().Float(this, 0, 1, [this](float v) { _image->fill = v; }, {.duration = 0.3f, .ease = ease::Out});
//   Tween move = TweenLocalPosition(node, {0, 1, 0}, {.duration = 1, .loop = Loop::PingPong});
//   move.Stop();
//
// A tween ends with its owner; a stopped one never completes. Its first step, in the same frame, shows its start.

#include <functional>
#include <memory>
#include <vector>

#include "engine/anim/ease.h"
#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace engine {

class Clock;
class Node;

enum class Loop { None, Restart, PingPong };
enum class TweenStatus { Delayed, Running, Cancelled, Stopped, Finished };  // Cancelled: its owner has died

struct TweenOptions {
  float duration = 0, delay = 0;  // seconds
  Ease ease = ease::InOut;
  Loop loop = Loop::None;
  bool unscaled = false;                          // goes on in a pause
  std::function<void()> onStart{}, onComplete{};  // after the delay; at the end of one that doesn't loop
};

namespace detail {
struct TweenState;
}

// Copies speak of the same tween. An empty one answers Finished and does nothing.
class Tween {
 public:
  Tween() = default;
  TweenStatus Status() const;
  bool IsRunning() const { return Status() == TweenStatus::Running; }  // not in its delay
  bool IsOver() const { return Status() >= TweenStatus::Cancelled; }
  void Stop();         // where it is
  void Finish();       // jumps to its end and completes
  Task<> End() const;  // however it ends

 private:
  friend class Tweens;
  std::shared_ptr<detail::TweenState> _state;
};

class Tweens {
 public:
  explicit Tweens(Clock& clock);
  ~Tweens();

  // Calls `step` with the eased share of the way (0 to 1; some curves leave that range).
  Tween Run(const Tracked* owner, std::function<void(float share)> step, TweenOptions options);
  Tween Float(const Tracked* owner, float from, float to, std::function<void(float)> set,
              TweenOptions options);
  template <class T>
  Tween Value(const Tracked* owner, T from, T to, std::function<void(T)> set, TweenOptions options) {
    return Run(owner, [=](float t) { set(from + (to - from) * t); }, std::move(options));
  }
  void StopAll();
  void StopAll(const Tracked& owner);

  void Run();  // for the frame loop

 private:
  Clock& _clock;
  std::vector<std::shared_ptr<detail::TweenState>> _running;
  bool _inRun = false;
};

// Tweens of a node's own pose. Without `from` they begin where the node is when they start.
Tween TweenLocalPosition(Node& node, Vec3 to, TweenOptions options);
Tween TweenLocalPosition(Node& node, Vec3 from, Vec3 to, TweenOptions options);
Tween TweenLocalRotation(Node& node, Vec3 toEuler, TweenOptions options);
Tween TweenLocalRotation(Node& node, Vec3 fromEuler, Vec3 toEuler, TweenOptions options);
Tween TweenLocalScale(Node& node, Vec3 to, TweenOptions options);
Tween TweenLocalScale(Node& node, Vec3 from, Vec3 to, TweenOptions options);
// Turns by these angles, about the node's own axes or the world's.
Tween TweenRotateBy(Node& node, Vec3 euler, bool inWorld, TweenOptions options);
// Shakes the local position about a place, less and less; it ends there.
Tween TweenShake(Node& node, Vec3 about, Vec3 intensity, TweenOptions options);

}  // namespace engine
