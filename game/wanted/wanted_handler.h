#pragma once
// The police. The stars themselves are the game machine's WantedState; this builds the controllers that raise them,
// send units after the player and end the pursuit, and runs them on three loops.
//
//   WantedProgressionController   crimes to stars; arrest and escape
//   PolicePursuitController       who sees him
//   PoliceResourceController      how many are missing
//   PoliceSpawnController         brings them
//   PoliceUnitRegistry            holds them and lets them go
//   PolicePedestrianController, PoliceRiderController   tell them where to go

#include <memory>
#include <vector>

#include "game/core/time/worker.h"
#include "game/wanted/wanted_progression_controller.h"
#include "game/wanted/wanted_runtime_state.h"

namespace player {
class PlayerTrigger;
}
namespace scene {
class VictimsHandler;
}

namespace wanted {

class PoliceUnitRegistry;
struct PoliceWorld;

struct WantedBindings {
  std::vector<engine::Ref<player::PlayerTrigger>> restrictedAreas;  // entering one gives three stars
};

class WantedHandler : public engine::Tracked {
 public:
  struct Links {
    state::GameMachine& gameMachine;
    state::EventMachine& events;
    scene::VictimsHandler& victims;
    scene::PaycheckHandler& paycheck;
    core::ConfigProvider& configProvider;
    LicensedViolence licence;
  };

  WantedHandler(core::ICoroutineHandler& coroutines, WantedBindings bindings, const WantedManagerData& data);
  ~WantedHandler();
  void Init(const PoliceWorld& world, Links links);
  void AddListeners();
  void Starting();
  void RemoveListeners();

  const WantedRuntimeState& State() const { return _runtimeState; }
  const PoliceUnitRegistry& Units() const;

 private:
  struct Police;

  void OnEnterState();
  void OnExitState();
  void OnRacePrepared();
  void ProcessBackground();
  void ProcessRiders();
  void ProcessWanted();

  const WantedSettings& _settings;
  const WantedBindings _bindings;
  WantedRuntimeState _runtimeState;
  std::unique_ptr<Police> _police;
  core::Worker _backgroundWorker, _ridersLifeCycleWorker, _wantedLifeCycleWorker;
};

}  // namespace wanted
