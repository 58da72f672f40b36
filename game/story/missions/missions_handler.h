#pragma once
// Runs the story: one mission after the other, the same one again after a failure. It tells the rest of the game how
// they go, stores the progress, and owns what missions put into the world.

#include <memory>
#include <string>

#include "engine/async/routine.h"
#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/updatable.h"
#include "game/story/missions/mission_reward.h"

namespace npc {
class IRoleVictim;
}
namespace scene {
class GamePlayHandler;
}

namespace story {

class IMission;
class MissionCharacterController;
class MissionsPoints;
struct MissionContext;
struct MissionsBindings;
struct MissionsStorage;

class MissionsHandler : public engine::Tracked, public scene::ILateUpdatable {
 public:
  MissionsHandler();
  ~MissionsHandler() override;

  engine::Event<IMission*> OnStartedEvent, OnCompleteEvent, OnFailedEvent;
  engine::Event<IMission*, const std::string& /*stage*/> OnUpdatedEvent;
  engine::Event<IMission*> OnTitleChangedEvent;
  engine::Event<IMission*, float /*seconds left*/> OnTimerUpdatedEvent;
  engine::Event<int /*mission index*/, const MissionReward&> OnClosingEvent;
  engine::Event<float /*seconds left*/> OnRaceWonEvent;  // against the clock; the mission may go on
  engine::Event<> OnUpdateLoopEvent;  // a few times a second, for missions and their controllers
  engine::Event<> OnLateUpdateEvent;

  void Init(scene::GamePlayHandler& game, const MissionsBindings& bindings);
  engine::Task<> RegisterCharacters();
  void AddListeners();
  void RemoveListeners();
  // Without force a story that has not begun waits for its session. Nothing happens before Init.
  void Starting(bool force);
  void LateUpdateFrame() override { OnLateUpdateEvent(); }

  IMission* GetCurrentMission() const { return _currentMission.get(); }  // null between two, and at the end
  // One of those whom the running step wants beaten, or a guard. Only the blow that ends the step brings the police.
  bool IsFairGame(const npc::IRoleVictim& victim) const;
  void FireMissionComplete();
  void FireMissionFail();

  // --- after Init ---
  const MissionsServiceData& GetData() const;
  const MissionContext& GetContext() const;
  MissionCharacterController& GetCharacterController() const;
  // The dialogue that was heard last; written with the next save.
  const std::string& GetLastDialogId() const;
  void SetLastDialogId(std::string id);

 private:
  struct Parts;

  MissionsStorage& Progress() const;
  engine::Routine RunMission(int index);
  engine::Routine CompleteUnfinished(int index);
  engine::Routine SaveLater();
  void StoreCompletion();
  void LeaveMission();
  void OnMissionClosing(const MissionReward& reward);
  void OnMissionComplete(IMission* mission);
  void OnMissionFailed(IMission* mission);

  std::unique_ptr<Parts> _parts;
  std::shared_ptr<IMission> _currentMission;
  std::shared_ptr<IMission> _lastMission;  // a mission ends inside its own call, so it has to live on a while
  core::Subscriptions _listeningToMission;
  int _currentMissionIndex = 0;
  bool _ready = false;  // a mission has been started in this scene
};

}  // namespace story
