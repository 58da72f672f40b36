/*
 * Holds the state of the running adventure and the links to the rest of the game. Start fills
 * _active, _context and _border, the tasks and the boss fight work with that context, and Exit
 * clears what belongs to the run. UpdateFrame drives it all, while the provider, the task and the
 * boss fight answer through events. A death takes its own path: TryHandleDeath offers the choice,
 * RespawnAt sets _respawnPoint, and CompleteRespawn uses it up and either restarts or exits.
 */
#pragma once
// Runs the islands' adventures, one at a time: its tasks in their order, the boss, and the way to the egg. Its parts:
// adventure_handler.cpp the course, adventure_navigation.cpp where he is led, adventure_death.cpp when he falls.

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/adventures/adventure_steps.h"
#include "game/adventures/enemies/adventure_corpses.h"
#include "game/adventures/enemies/adventure_roamers.h"
#include "game/adventures/tasks/adventure_task_factory.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/updatable.h"
#include "game/scene/scenarios/i_death_handler.h"
#include "game/world/world_module.h"

namespace map {
class NavigatorModule;
}
namespace scene {
class GamePlayHandler;
}
namespace story {
class ITargetItem;
}
namespace weapons {
class PlayerWeaponObserver;
}

namespace adventures {

class AdventureBossFight;
class AdventureCampNpc;
class AdventureDefeatScreen;
class AdventureGuide;
class AdventureMap;
class BiomeEnvironmentStreamer;
class PetEggsHandler;
class PetEggsProvider;
struct PetEggSettings;

class AdventureHandler : public engine::Tracked,
                         public scene::IUpdatable,
                         public world::IPositionPreloader,
                         public scene::IDeathHandler {
 public:
  // Metres beyond the border. Until he has once been inside he may stray so far, counted from where he began.
  static constexpr float LeaveBeforeEnterMargin = 40, DriverLeaveBeforeEnterMargin = 150;
  static constexpr float IdleLeaveMargin = 30;
  static constexpr float NavigationInterval = 0.5f;                                  // seconds
  static constexpr float NavigationReissueDistance = 12, NavigationReachRadius = 6;  // metres
  static constexpr float TeleportClearance = 0.1f;  // metres above the ground

  // Apart from the bindings these are references to what others own, so all of it must outlive the
  // handler.
  struct Links {
    AdventuresBindings bindings;
    AdventureProvider& provider;
    player::PlayerHandler& playerHandler;
    state::PlayerMachine& playerMachine;
    npc::UnitManager<npc::HumanBotUnit>& npcManager;
    PetEggsProvider& eggs;
    PetEggsHandler& petEggs;
    AdventureDefeatScreen& defeatScreen;
    weapons::PlayerWeaponObserver& weaponObserver;
    state::EventMachine& eventMachine;
    map::NavigatorModule& navigator;
    scene::EffectsHandler& effects;
    const scene::GamePlayHandler& game;
  };
  AdventureHandler(Links links, std::unique_ptr<AdventureBossFight> bossFight);
  ~AdventureHandler() override;
  void Starting();
  void UpdateFrame() override;
  void Dispose();
  engine::Task<> Preload(engine::Vec3 position) override;

  // OnStartedEvent comes before the first task is made, OnExitedEvent when Active is already null.
  engine::Event<BiomeRoot&> OnStartedEvent, OnExitedEvent, OnBossDefeatedEvent;
  engine::Event<AdventureTask*> OnTaskChangedEvent;  // null: none is left
  engine::Event<AdventureTask&> OnTaskProgressEvent;
  // Raised when a new text is shown, not when the line is hidden.
  engine::Event<const std::string&> OnGoalChangedEvent;
  engine::Event<const AdventureStepData&> OnStepEvent;

  BiomeRoot* Active() const { return _active.Get(); }
  bool IsActive() const { return Active() != nullptr; }
  AdventureTask* Task() const { return _task.get(); }
  AdventureBossFight& BossFight() const { return *_bossFight; }
  AdventureStage GetStage(const BiomeRoot& biome) const;
  bool IsStarted(const BiomeRoot& biome) const;
  bool IsEggWaiting(const BiomeRoot& biome) const;
  std::string CurrentGoalText() const;
  BiomeRoot* FindBiome(engine::Vec3 position) const;

  // Does nothing for the biome that is already running; a different one is exited first, with
  // Switch as the reason.
  void Start(BiomeRoot& biome);
  void Exit(AdventureExitReason reason);

  // --- where he is led (adventure_navigation.cpp) ---
  bool HasNavigationTarget() const { return _hasNavigationTarget; }
  // Holds good only while HasNavigationTarget is true; the last position is left standing
  // afterwards.
  engine::Vec3 NavigationPosition() const { return _navigationPosition; }

  // --- when he falls (adventure_death.cpp) ---
  bool TryHandleDeath() override;
  void CompleteDefeat() override;
  bool IsRespawning() const override { return bool(_respawnPoint); }
  // Call it only while IsRespawning is true, as the point is not checked.
  engine::Vec3 RespawnPosition() const override { return _respawnPoint->Position(); }
  void CompleteRespawn() override;

 private:
  struct BorderState {
    bool HasEntered = false;
    float StartDistance = 0;  // metres from the border when he began
  };
  // Target is one node for the whole adventure, moved at each update. The Issued fields keep what
  // the navigator was last given, so the way is issued again only after a move of more than 12
  // metres or a change of the line, or when it is no longer ours.
  struct NavigationState {
    std::string Id;
    engine::Ref<engine::Node> Target;
    // IsVisible remembers whether the way was shown, so that issuing it again does not bring back
    // one that was hidden.
    bool IsIssued = false, IsVisible = true;
    // Game time before which UpdateNavigation does nothing.
    float NextUpdate = 0;
    engine::Vec3 IssuedPosition;
    bool IssuedLine = false;
  };
  struct Step {
    std::string taskId{}, reason{};
    int attempt = 0, bossHealthPercent = 0;
  };

  const PetEggSettings* EggOf(const BiomeRoot& biome) const;
  engine::Vec3 PlayerPosition() const;
  const AdventureTaskSettings* FindNextTask(const BiomeRoot& biome) const;
  void ValidateEggs() const;
  void SetGates(BiomeRoot& biome, bool animated);
  void OnProgressChanged(const std::string& biomeId);

  void UpdateIdle();
  void StopIdling();
  AdventureTaskContext ContextOf(BiomeRoot& biome);
  bool HasLeft();

  void StartNextTask();
  void StopTask();
  void RestartTask();
  void OnTaskProgress();
  void OnTaskCompleted();
  void SyncCampNpc();

  void OnExitBattle();
  void OnBossWon();
  void OnAttemptStarted();

  void ShowGoal();
  void HideGoal();
  void RaiseGoal(story::ITargetItem* goal);
  void QuickMessage(core::WordIDs word) const;
  void Report(AdventureStep step, const Step& details);

  void StartNavigation(BiomeRoot& biome);
  void UpdateNavigation();
  void IssueNavigation(engine::Vec3 target, bool line);
  void ReleaseNavigation();
  void StopNavigation();
  bool FindNavigationTarget(engine::Vec3 from, engine::Vec3& target);
  // False inside the arena, or with neither a boss nor his point. If he stands 50 metres from the
  // boss and the door 20, he is led to the door, and from 6 metres before it on to the boss.
  bool FindBossTarget(engine::Vec3 from, engine::Vec3& target) const;

  engine::Node* FindContinuePoint(BiomeRoot& biome) const;
  engine::Node* FindOpenCamp(const BiomeRoot& biome) const;
  void RespawnAt(engine::Node* point, bool exits);
  void TeleportTo(const engine::Node& point);
  void EndProtection();

  // Must stay the first member, as the constructor fills _config and _corpses from it.
  const Links _links;
  const AdventuresConfig& _config;
  AdventureTaskFactory _factory;
  std::unique_ptr<AdventureBossFight> _bossFight;
  std::vector<std::unique_ptr<AdventureGuide>> _guides;
  std::vector<std::unique_ptr<AdventureMap>> _maps;
  std::vector<std::unique_ptr<BiomeEnvironmentStreamer>> _streamers;
  AdventureRoamers _roamers;
  AdventureCorpses _corpses;
  // Kept apart because _taskListening is emptied with each task, while _listening lasts until
  // Dispose.
  core::Subscriptions _listening, _taskListening;

  // At most one of the two is set: idling begins only without an adventure, and Start ends it.
  engine::Ref<BiomeRoot> _active, _idleBiome;
  // Valid from Start to Exit, and empty otherwise.
  AdventureTaskContext _context;
  std::unique_ptr<AdventureTask> _task;
  std::unique_ptr<AdventureTask> _pastTask;  // it may still be on the stack that completed it
  std::unique_ptr<AdventureCampNpc> _campNpc;
  int _bossAttempts = 0;
  // _isRaisingGoal is true only during our own raise, so that the listener does not take it for
  // another's goal.
  bool _goalDirty = false, _isRaisingGoal = false;
  std::string _shownGoal;  // empty also while another's goal is in its place
  BorderState _border;

  NavigationState _navigation;
  bool _hasNavigationTarget = false;
  engine::Vec3 _navigationPosition;

  // Set from the choice on the defeat screen until CompleteRespawn; IsRespawning goes by it.
  engine::Ref<engine::Node> _respawnPoint;
  // Means something only together with _respawnPoint; each RespawnAt sets it anew.
  bool _exitAfterRespawn = false;
  float _protectionUntil = 0;  // game time; 0: none
};

}  // namespace adventures
