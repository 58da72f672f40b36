#pragma once
// Runs the Verity quest in one scene: puts there what belongs to the stored state, and takes each step to the next.
//
//   Following     the follower rolls after the player; led into the altar's ring, it is caught
//   Waiting       it sits in the cage until the clock has run out
//   BossSpawned   the boss stands at the altar
//   BossKilled    its chest waits for the player

#include <memory>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/adventures/verity/verity_quest_popup_view.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/npc/spawning/unit_manager.h"

namespace map {
class MiniMapModule;
}
namespace minigames {
class MiniGameMachine;
}
namespace npc {
class HumanBotUnit;
}
namespace player {
class PlayerHandler;
}
namespace scene {
class GamePlayHandler;
}
namespace state {
class PlayerMachine;
template <class T>
class Storage;
}  // namespace state

namespace adventures {

class MapVerity;
class VerityAltarController;
class VerityBossController;
class VerityBotUnit;
class VerityCapturedView;
class VerityFollowerController;
class VerityQuestConfig;

class VerityQuestController : public engine::Tracked {
 public:
  using Vec3 = engine::Vec3;
  using Self = engine::Ref<VerityQuestController>;
  static constexpr float VeritySpawnOffsetY = 1;               // m
  static constexpr float TransformationPopupMinDistance = 30;  // m

  struct Links {
    state::Storage<VerityQuestStorage>& storage;
    const MapVerity& map;
    npc::UnitManager<VerityBotUnit>& unitManager;
    player::PlayerHandler& playerHandler;
    state::PlayerMachine& playerMachine;
    minigames::MiniGameMachine& miniGameMachine;
    const VerityQuestConfig& config;
    map::MiniMapModule& miniMapModule;
    npc::UnitManager<npc::HumanBotUnit>& npcUnitManager;
    scene::GamePlayHandler& gamePlayHandler;
  };
  explicit VerityQuestController(const Links& links);
  ~VerityQuestController();

  engine::Event<> OnGpsClickedEvent, OnFollowerCapturedEvent, OnBossSpawnedEvent, OnBossFirstDamagedEvent,
      OnBossKilledEvent;

  static engine::Task<> StartingAsync(Self self);
  void UpdateFrame();
  void ShowPopup(VerityQuestState state);  // not during a job, nor over another window
  void CompleteQuest();
  bool IsBossReleasePending() const;
  void Dispose();

  VerityFollowerController* Follower() const { return _followerController.get(); }
  VerityAltarController* Altar() const { return _altarController.get(); }
  VerityBossController* Boss() const { return _bossController.get(); }

 private:
  VerityQuestStorage& Record() const;
  void Store(VerityQuestState state);  // at once
  engine::Node* CagePoint() const;
  float SqrDistanceToAltar() const;

  static engine::Task<> RestoreOrStartQuest(Self self);
  engine::Task<> SpawnAltar(VerityQuestState state);
  void SpawnFollower();
  void StopFollower();
  void SpawnBoss();
  static engine::Task<> SpawnChest(Self self, Vec3 position);
  static engine::Task<> SpawnCapturedVerityAt(Self self, engine::Pose place, bool reactToPlayer);
  void DestroyCapturedVerity();

  void OnFollowerInteracted();
  static engine::Task<> OnFollowerCapture(Self self);
  static engine::Task<> PlayCaptureVisualsAsync(Self self, engine::Pose from);
  static engine::Task<> CaptureVisuals(Self self, engine::Pose from);
  void OnAltarTimerExpired();
  void OnBossKilled(Vec3 position);
  void OnGpsClicked();

  bool CanShowPopup() const;
  void ClosePopup();
  void ShowPendingTransformationPopup();

  const Links _links;
  std::unique_ptr<VerityFollowerController> _followerController;
  std::unique_ptr<VerityAltarController> _altarController;
  std::unique_ptr<VerityBossController> _bossController;
  std::unique_ptr<core::LocalAssetGOReferenceCreator> _capturedVerityCreator, _verityGiftCreator;
  engine::Ref<VerityCapturedView> _verityCapturedView;
  core::LocalAssetReferenceCreator<VerityQuestPopupView> _screenCreator;
  engine::Ref<VerityQuestPopupView> _questPopup;
  core::WindowHold _hold;  // while the pop-up is open
  bool _isPopupOpened = false, _isCapturing = false, _isDisposed = false,
       _isTransformationPopupPending = false;
  core::Subscriptions _listeningToPopup, _listeningToFollower, _listeningToAltar, _listeningToBoss;
};

}  // namespace adventures
