/*
 * Keeps one Configuration for each state and looks up there what a trigger does. Fire puts the
 * trigger and its argument into a queue; the outermost call empties that queue through Handle,
 * which runs an internal action or makes a transition. Arguments travel as std::any and are turned
 * back into their type just before the action that takes them.
 */
#pragma once
// A state machine: configured once, then driven by triggers.
//
//   StateMachine<State, Trigger> machine(State::Exploration);
//   machine.In(State::Exploration).Permit(Trigger::Kill, State::Killed).Ignore(Trigger::Heal)
//          .OnEntry([&] { ... }).OnExit([&] { ... });
//   machine.Fire(Trigger::Kill);
//
// Exit actions run, the state changes, entry actions run. A trigger fired inside an action waits until the one under
// way is through; the outermost Fire carries it out, and so its refusal comes out there. A trigger that the state does
// not know throws InvalidTransition and changes nothing; after an error the waiting triggers are dropped.

#include <any>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/errors.h"
#include "engine/data/enum.h"

namespace engine {

template <class State, class Trigger>
class StateMachine {
 public:
  using Action = std::function<void()>;
  using ArgumentAction = std::function<void(const std::any&)>;

  // The entry actions of the start state don't run here; they run when a transition leads to it.
  explicit StateMachine(State start) : _state(start) {}
  StateMachine(const StateMachine&) = delete;
  StateMachine& operator=(const StateMachine&) = delete;

  class Configuration {
   public:
    // A second Permit for the same trigger replaces the first. Naming the state itself as the
    // target makes a real transition, with exit and entry actions, unlike Internal.
    Configuration& Permit(Trigger trigger, State to) {
      _permitted[trigger] = to;
      return *this;
    }
    // Stored as an internal action that does nothing, so that CanFire and Handle count the trigger
    // as known.
    Configuration& Ignore(Trigger trigger) {
      _internal[trigger] = [](const std::any&) {};
      return *this;
    }
    // Runs without leaving the state.
    Configuration& Internal(Trigger trigger, Action action) {
      _internal[trigger] = [action = std::move(action)](const std::any&) { action(); };
      return *this;
    }
    template <class Argument>
    Configuration& Internal(Trigger trigger, std::function<void(Argument)> action) {
      _internal[trigger] = [action = std::move(action)](const std::any& value) {
        action(As<Argument>(value));
      };
      return *this;
    }
    Configuration& OnEntry(Action action) {
      _entry.push_back([action = std::move(action)](const Trigger*, const std::any&) { action(); });
      return *this;
    }
    // Runs only when this trigger led here.
    Configuration& OnEntryFrom(Trigger trigger, Action action) {
      _entry.push_back([trigger, action = std::move(action)](const Trigger* by, const std::any&) {
        if (by && *by == trigger) action();
      });
      return *this;
    }
    template <class Argument>
    Configuration& OnEntryFrom(Trigger trigger, std::function<void(Argument)> action) {
      _entry.push_back([trigger, action = std::move(action)](const Trigger* by, const std::any& value) {
        if (by && *by == trigger) action(As<Argument>(value));
      });
      return *this;
    }
    Configuration& OnExit(Action action) {
      _exit.push_back(std::move(action));
      return *this;
    }

   private:
    friend class StateMachine;
    explicit Configuration(State state) : _state(state) {}
    // The held type must match exactly: FireWith(trigger, 5) holds an int, so an action that takes
    // a float gets ArgumentError, as it does after a plain Fire. Decay lets an action that takes a
    // const T& find a T.
    template <class Argument>
    static std::decay_t<Argument> As(const std::any& value) {
      if (auto* held = std::any_cast<std::decay_t<Argument>>(&value)) return *held;
      throw ArgumentError("A trigger was fired without the argument that its action takes.");
    }
    State _state;
    std::map<Trigger, State> _permitted;
    std::map<Trigger, ArgumentAction> _internal;
    std::vector<std::function<void(const Trigger*, const std::any&)>> _entry;
    std::vector<Action> _exit;
  };

  // Makes an empty configuration at the first request. The references stay good while others are
  // added, because a std::map doesn't move its elements.
  Configuration& In(State state) {
    return _configurations.try_emplace(state, Configuration(state)).first->second;
  }
  State Current() const { return _state; }
  bool IsIn(State state) const { return _state == state; }
  // Speaks of the present state only; triggers that still wait may change it first.
  bool CanFire(Trigger trigger) const {
    auto found = _configurations.find(_state);
    return found != _configurations.end() &&
           (found->second._permitted.contains(trigger) || found->second._internal.contains(trigger));
  }
  void Fire(Trigger trigger) { Fire(trigger, std::any()); }
  template <class Argument>
  void FireWith(Trigger trigger, Argument argument) {
    Fire(trigger, std::any(std::move(argument)));
  }

 private:
  void Fire(Trigger trigger, std::any argument) {
    _waiting.emplace_back(trigger, std::move(argument));
    if (_firing) return;
    _firing = true;
    try {
      while (!_waiting.empty()) {
        // Moved into locals before the pop, because the action gets a reference to the argument
        // and may itself add to the queue.
        auto [next, value] = std::move(_waiting.front());
        _waiting.pop_front();
        Handle(next, value);
      }
    } catch (...) {
      _waiting.clear();
      _firing = false;
      throw;
    }
    _firing = false;
  }
  template <class E>
  static std::string TextOf(E value) {
    if constexpr (NamedEnum<E>) {
      return NameOf(value);
    } else {
      return std::to_string(int(value));
    }
  }
  void Handle(Trigger trigger, const std::any& argument) {
    Configuration& here = In(_state);
    // Looked up first, so an internal action wins over a Permit for the same trigger.
    if (auto internal = here._internal.find(trigger); internal != here._internal.end()) {
      internal->second(argument);
      return;
    }
    auto permitted = here._permitted.find(trigger);
    if (permitted == here._permitted.end()) {
      throw InvalidTransition("No transition from state " + TextOf(_state) + " by trigger " +
                              TextOf(trigger) + ".");
    }
    for (auto& action : here._exit) action();
    // When an exit action throws, the old state still stands; when an entry action throws, the new
    // one is already set.
    _state = permitted->second;
    for (auto& action : In(_state)._entry) action(&trigger, argument);
  }

  State _state;
  std::map<State, Configuration> _configurations;
  std::deque<std::pair<Trigger, std::any>> _waiting;
  bool _firing = false;
};

}  // namespace engine
