#pragma once
// Subscriptions that end together: by Clear, or with the object that has them as a member.
//
//   void AddListeners() { _listening.Add(state.OnLevelUpdated, this, &WantedScreen::OnLevel); }
//   void RemoveListeners() { _listening.Clear(); }

#include <memory>

#include "engine/base/event.h"

namespace core {

class Subscriptions {
 public:
  template <class... Args, class Callback>
  void Add(engine::Event<Args...>& event, Callback callback) {
    if (!_life) _life = std::make_unique<Life>();
    event.Add(_life.get(), std::move(callback));
  }
  template <class... Args, class Owner, class Method>
  void Add(engine::Event<Args...>& event, Owner* owner, Method method) {
    Add(event, [owner, method](Args... args) { (owner->*method)(args...); });
  }
  void Clear() { _life.reset(); }

 private:
  struct Life : engine::Tracked {};
  std::unique_ptr<Life> _life;
};

}  // namespace core
