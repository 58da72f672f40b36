/*
 * Declares the step interface and the machine that owns one object for each step, found by its
 * type. Enter leaves the active step before it enters the next, and the steps reach the game
 * through the machine's Links and its current dumpster.
 */
#pragma once
// The steps of the dumpsters' tutorial. They follow what the player does, backwards too:
//
//   start screen -> garbage <-> dumpster <-> button -> end

#include <map>
#include <typeindex>

#include "game/minigames/jobs/dumpsters/garbage_handler.h"

namespace map {
class NavigatorModule;
}
namespace story {
class TutorialScreen;
}

namespace minigames {

class DumpstersBonusHandler;

struct DumpsterTutorialLinks {
  DumpstersWorld world;
  DumpstersHandler& dumpstersHandler;
  GarbageHandler& garbageHandler;
  DumpstersBonusHandler& bonusHandler;
  map::NavigatorModule& navigator;
  state::Storage<DumpstersStorage>& storage;
  state::EventMachine& events;
};

class IState {
 public:
  virtual ~IState() = default;
  virtual int Id() const = 0;
  virtual void Enter() = 0;
  virtual void Exit() = 0;
};

class TutorialStateMachine {
 public:
  TutorialStateMachine(DumpsterTutorialLinks links, story::TutorialScreen& screen, Dumpster& dumpster);

  // A public copy, made before the constructor's body builds the steps that refer to it.
  const DumpsterTutorialLinks Links;
  engine::Event<int> OnStepCompleted;
  engine::Event<> OnTutorialFinished;

  void EnterFirst();
  template <class State>
  void Enter() {
    // Throws std::out_of_range for a state that was never added.
    ChangeState(*_states.at(typeid(State))).Enter();
  }
  void Exit();  // ends the run
  // Null before the first step and after Exit.
  IState* ActiveState() const { return _activeState; }

  // Lets a later run use another dumpster with the same steps, since they ask for it through
  // GetDumpster each time.
  void ResetDumpster(Dumpster& dumpster) { _dumpster = dumpster; }
  Dumpster& GetDumpster() const { return *_dumpster; }

 private:
  template <class State, class... Args>
  void Add(Args&... args) {
    _states[typeid(State)] = std::make_unique<State>(*this, args...);
  }
  IState& ChangeState(IState& next);

  std::map<std::type_index, std::unique_ptr<IState>> _states;
  IState* _activeState = nullptr;
  engine::Ref<Dumpster> _dumpster;
};

}  // namespace minigames
