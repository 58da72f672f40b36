#pragma once
// A task that runs. The AdventureHandler starts it, ticks it and stops it; start after stop begins it anew.

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/adventures/tasks/adventure_task_settings.h"

namespace npc {
class HumanBotUnit;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class PlayerHandler;
}
namespace scene {
class EffectsHandler;
}

namespace adventures {

class AdventureCorpses;
class AdventureInteractable;
class BiomeRoot;

// What everybody who works on one island needs. The scene owns all of it; copy it freely.
struct AdventureTaskContext {
  BiomeRoot* Biome = nullptr;
  AdventureProvider* Provider = nullptr;
  player::PlayerHandler* PlayerHandler = nullptr;
  npc::UnitManager<npc::HumanBotUnit>* NpcManager = nullptr;
  AdventureCorpses* Corpses = nullptr;  // may be none: then the dead vanish at once
  scene::EffectsHandler* Effects = nullptr;
};

class AdventureTask : public engine::Tracked {
 public:
  virtual ~AdventureTask() = default;

  engine::Event<> OnProgressEvent;  // the goal or a count has changed
  engine::Event<> OnCompletedEvent;

  const AdventureTaskSettings& Settings() const { return _settings; }
  core::WordIDs Goal() const { return _goal; }
  int Current() const { return _current; }
  int Total() const { return _total; }
  bool IsCompleted() const { return _isCompleted; }
  // Whether he is led along a line, or only by an arrow.
  bool NavigationLine() const { return _navigationLine; }
  std::string GoalText() const;

  virtual std::string TargetPointId() const { return _settings.TargetPointId; }
  // False, and a target of zero, when there is nowhere to go.
  virtual bool TryGetNavigationTarget(engine::Vec3 from, engine::Vec3& target);
  virtual void Start() = 0;
  virtual void Stop() = 0;
  virtual void UpdateFrame() {}

 protected:
  AdventureTask(const AdventureTaskSettings& settings, const AdventureTaskContext& context);

  void SetProgress(int current, int total);
  void SetGoal(core::WordIDs goal);
  void Complete();
  const std::string& BiomeId() const;
  // The nearest of those that are still there.
  static bool TryGetNearest(const std::vector<engine::Ref<AdventureInteractable>>& interactables,
                            engine::Vec3 from, engine::Vec3& target);

  const AdventureTaskContext Context;
  bool _navigationLine = true;

 private:
  const AdventureTaskSettings& _settings;
  core::WordIDs _goal;
  int _current = 0, _total = 0;
  bool _isCompleted = false;
};

}  // namespace adventures
