#pragma once
// From an arrest to the cell, or from a death to the ward, and back into the city. The two differ only in their cast.
//
//   the scene where it happened, banner, offer to respawn > covered > inside > he chooses a way out > covered > outside

#include <functional>

#include "engine/async/task.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace engine {
class TimelineDirector;
}
namespace player {
class PlayerHandler;
}
namespace state {
enum class LeaveState : int;
}
namespace story {
class DialogueController;
}
namespace ui {
class EffectsScreen;
class FadeScreen;
class RespawnScreen;
}  // namespace ui
namespace world {
class WorldModule;
}

namespace scene {

class SpeakersView;

// Whom all scenarios work with.
struct ScenarioLinks {
  state::GameMachine& gameMachine;
  state::PlayerMachine& playerMachine;
  state::EventMachine& eventMachine;
  player::PlayerHandler& playerHandler;
  story::DialogueController& dialogueController;
  world::WorldModule& worldModule;
  ui::EffectsScreen& effectsScreen;
  ui::FadeScreen& fadeScreen;
  ui::RespawnScreen& respawnScreen;
};

class IDeathHandler;

class ConfinementScenario : public engine::Tracked {
 public:
  static constexpr float DamagedHealthPercent = 0.3f;  // what an escape leaves him

  struct Cast {
    bool isPrison;
    engine::Ref<engine::TimelineDirector> process, inside;
    engine::Ref<engine::Node> startPosition, cameraBoom;
    engine::Ref<SpeakersView> view;  // of the process: nobody walks through the picture
  };
  ConfinementScenario(const ScenarioLinks& links, Cast cast) : _links(links), _cast(cast) {}

  // Of all deaths it is asked first. It outlives the scenario.
  void SetDeathHandler(IDeathHandler& handler) { _deathHandler = &handler; }

  void Begin();
  void MoveInside();  // under the fade; only the first request of an arrest or a death counts
  void Leave(state::LeaveState way);

 private:
  static engine::Task<> Move(engine::Ref<ConfinementScenario> self);
  static engine::Task<> Return(engine::Ref<ConfinementScenario> self, state::LeaveState way);
  static engine::Task<> GoOn(engine::Ref<ConfinementScenario> self);
  engine::Task<> Preload(engine::Vec3 position);
  void Free();
  std::function<void()> WhileAlive(std::function<void()> step) const;

  const ScenarioLinks _links;
  const Cast _cast;
  IDeathHandler* _deathHandler = nullptr;
  bool _awaitsMove = false, _isLeaving = false;
};

// A director plays only while its node is switched on.
void StartDirector(engine::TimelineDirector& director);
void EndDirector(engine::TimelineDirector& director);

}  // namespace scene
