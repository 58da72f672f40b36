#pragma once
// What the handlers of the driving jobs work with, and what they all do alike.

#include <deque>

#include "engine/async/task.h"
#include "game/core/base/forward.h"
#include "game/minigames/orders/order_rules.h"

namespace map {
class NavigatorModule;
class RadarTargetBehaviour;
}  // namespace map
namespace npc {
class HumanActorUnit;
class HumanBotUnit;
class PathHandler;
class PedestrianStunHandler;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class PlayerHandler;
class RigAnimator;
}  // namespace player
namespace scene {
class DynamicWorldUIHandler;
class EffectsHandler;
class GamePlayHandler;
}  // namespace scene

namespace minigames {

class JobPlaces;
class MiniGameHandler;
class MiniGameMachine;

struct JobWorld {
  static JobWorld Of(scene::GamePlayHandler& game);  // from the scene's Init on

  engine::Node& root;  // the scene's
  MiniGameMachine& machine;
  const MiniGameHandler& rewards;
  const JobPlaces& places;
  state::EventMachine& events;
  player::PlayerHandler& player;
  map::NavigatorModule& navigator;
  npc::PathHandler& paths;
  npc::UnitManager<npc::HumanBotUnit>& people;
  npc::UnitManager<npc::HumanActorUnit>& actors;
  npc::PedestrianStunHandler& stuns;
  player::RigAnimator& rigAnimator;
  scene::EffectsHandler& effects;
  scene::DynamicWorldUIHandler& worldUI;
  const AdaptiveDifficultyProvider& adaptiveDifficulty;
  pets::ProgressionProvider& progression;

  static float Now();                   // for all that may run out
  engine::Vec3 PlayerPosition() const;  // of what moves with him
  bool HasAutoOrder(core::MiniGameType job) const;
  OrderRates RatesOf(core::MiniGameType job, int tokensReward) const;
  // Standing on this point of the ground.
  engine::Task<npc::HumanBotUnit*> PoolPerson(core::UnitSettings* kind, engine::Vec3 ground, float yaw) const;
  map::RadarTargetBehaviour& AddIcon(const std::string& key) const;  // for a JobGuide; hidden
};

// Keeps what a job puts into the world away from the last five.
class SpawnHistory {
 public:
  static constexpr size_t HistoryCount = 5;
  bool IsNear(engine::Vec3 point, float distance) const;
  void Remember(engine::Vec3 point);

 private:
  std::deque<engine::Vec3> _points;
};

// People arrive from their pool a while after they were asked for. By then they may no longer be wanted.
struct SpawnState {
  int Version = 0;  // grows whenever that happens
  bool RequestPending = false;
};

// Sets RequestPending for as long as it lives, if the state's owner does.
class PendingRequest {
 public:
  PendingRequest(const engine::Tracked& owner, SpawnState& state) : _owner(owner.Life()), _state(state) {
    state.RequestPending = true;
  }
  PendingRequest(const PendingRequest&) = delete;
  PendingRequest& operator=(const PendingRequest&) = delete;
  ~PendingRequest() {
    if (_owner.IsAlive()) _state.RequestPending = false;
  }

 private:
  engine::Life _owner;
  SpawnState& _state;
};

struct CallSettings;

// When the next call comes, and when the present one is over, also while he reads the map. Who rejects call after call
// waits longer.
class CallClock {
 public:
  static constexpr float kFirstCallDelay = 0.5f;  // seconds

  explicit CallClock(const CallSettings& settings) : _settings(settings) {}
  bool isFirstOrderCreated = false;
  int rejectCount = 0;

  void Restart(bool autoOrder, float usualDelay);
  bool IsCallDue() const;
  bool IsCallExpired() const;

 private:
  const CallSettings& _settings;
  float _lastTime = 0, _delay = 0;
};

}  // namespace minigames
