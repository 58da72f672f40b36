#pragma once
// The glows of the city: makes them, switches on those near the player, and begins the fight when he steps into one or
// hurts somebody who stands there.

#include <vector>

#include "engine/async/routine.h"
#include "engine/scene/node.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/rampage/rampage_settings.h"

namespace core {
class ICoroutineHandler;
}
namespace map {
class RadarTargetBehaviour;
}
namespace player {
class PlayerHandler;
}

namespace minigames {

class MiniGameMachine;
class RampageGangstersHandler;
class RampageTriggerView;

class RampageTriggersHandler : public engine::Tracked {
 public:
  struct Links {
    core::ICoroutineHandler& coroutines;
    const RampageBindings& bindings;
    const RampageSettings& settings;
    MiniGameMachine& miniGames;
    RampageGangstersHandler& gangsters;
    player::PlayerHandler& player;
  };
  explicit RampageTriggersHandler(const Links& links) : _links(links) {}

  void Init();
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void SpawnTriggers();
  void EnableCheckDistance();
  void DisableTriggers();
  void ShowIcons(bool shown);
  void ClearData() { _trigger.Clear(); }
  void Dispose();

  const std::vector<engine::Ref<RampageTriggerView>>& Triggers() const { return _triggers; }
  RampageTriggerView* Trigger() const {
    return _trigger.Get();
  }  // of the fight, or of the last one asked for

 private:
  void Play(RampageTriggerView& view);
  void OnStateTriggered(int triggerId);
  engine::Routine CheckDistance();
  void CheckTriggers();
  void AskAgain();

  const Links _links;
  core::Subscriptions _listening;
  std::vector<engine::Ref<RampageTriggerView>> _triggers;
  std::vector<engine::Ref<map::RadarTargetBehaviour>> _icons;
  engine::Ref<RampageTriggerView> _trigger, _refused;
  engine::RoutineHandle _checkDistanceJob;
};

}  // namespace minigames
