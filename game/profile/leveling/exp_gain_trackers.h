#pragma once
// Each rule has a tracker that hears of its deed from the event hub and raises FireExpGained.

#include <functional>
#include <map>
#include <memory>
#include <typeindex>

#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace profile {

class BaseExpGainRule;

struct ExpGainTrackerInitializationData {
  BaseExpGainRule* Rule = nullptr;
  state::EventMachine* EventMachine = nullptr;
  story::MissionsProvider* MissionsProvider = nullptr;
};

class IExpGainTracker {
 public:
  virtual ~IExpGainTracker() = default;
  virtual void Initialize(const ExpGainTrackerInitializationData& data) = 0;
  virtual void StartTracking() = 0;
  virtual void StopTracking() = 0;
};

class ExpGainTrackerFactory {
 public:
  ExpGainTrackerFactory(state::EventMachine& eventMachine, story::MissionsProvider& missions);
  // Throws for a rule that has no tracker; a class derived from one that has is no match.
  std::unique_ptr<IExpGainTracker> CreateExpGainTracker(BaseExpGainRule& rule) const;

 private:
  template <class Tracker>
  void Register();

  state::EventMachine& _eventMachine;
  story::MissionsProvider& _missions;
  std::map<std::type_index, std::function<std::unique_ptr<IExpGainTracker>()>> _creators;
};

}  // namespace profile
