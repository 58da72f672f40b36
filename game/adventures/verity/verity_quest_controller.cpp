/*
 * Builds and tears down the follower, the altar, the captured figure, the boss and the chest by
 * the stored state. StartingAsync loads the pop-up, then restores the scene; after that, events
 * from the altar, the follower and the boss move the quest on, and UpdateFrame drives them. The
 * coroutines are static and take a Self that turns empty with the controller, since it may go or
 * be disposed of while they wait: they test for both before they touch its members again.
 */
#include "game/adventures/verity/verity_quest_controller.h"

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/verity/altar/verity_altar_controller.h"
#include "game/adventures/verity/boss/verity_boss_controller.h"
#include "game/adventures/verity/creature/verity_captured_view.h"
#include "game/adventures/verity/creature/verity_follower_config.h"
#include "game/adventures/verity/creature/verity_follower_controller.h"
#include "game/adventures/verity/map_verity.h"
#include "game/adventures/verity/verity_quest_config.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/player/hud/at_leisure.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/state/modes/player_machine.h"
#include "game/state/storage/storage.h"

namespace adventures {

using core::CrashLogger;
using engine::Pose;
using engine::Task;
using engine::Vec3;
using npc::SpawnTasks;
using State = VerityQuestState;

VerityQuestController::VerityQuestController(const Links& links)
    : _links(links), _screenCreator(links.config.CanvasReference) {}

VerityQuestController::~VerityQuestController() { Dispose(); }

VerityQuestStorage& VerityQuestController::Record() const { return _links.storage.GetData(); }
void VerityQuestController::Store(State state) {
  Record().state = state;
  _links.storage.Flush();
}

// Null while there is no altar: before SpawnAltar, and after CompleteQuest or Dispose.
engine::Node* VerityQuestController::CagePoint() const {
  return _altarController ? _altarController->GetVerityPoint() : nullptr;
}
// Squared, to be compared with 30 * 30 = 900. Without a cage point it is 0, which counts as near,
// so no transformation pop-up comes of it.
float VerityQuestController::SqrDistanceToAltar() const {
  const engine::Node* point = CagePoint();
  return point ? (_links.playerHandler.GetPosition() - point->Position()).SqrLength() : 0;
}

// --- from the stored state ---

Task<> VerityQuestController::StartingAsync(Self self) {
  if (self->_isDisposed) co_return;
  try {
    // The pop-up is loaded before the follower exists, so that there is something to show when it
    // is first spoken to.
    VerityQuestPopupView* popup = co_await self->_screenCreator.InstantiateAsync();
    if (!self || self->_isDisposed) co_return;
    self->_questPopup = popup;
    self->_listeningToPopup.Add(popup->OnCloseClickedEvent, self.Get(), &VerityQuestController::ClosePopup);
    self->_listeningToPopup.Add(popup->OnGpsClickedEvent, self.Get(), &VerityQuestController::OnGpsClicked);
    co_await RestoreOrStartQuest(self);
  } catch (const engine::Cancelled&) {
    // Once the controller is gone or disposed of, a cancellation is the expected end and is
    // swallowed; otherwise it goes on to the caller.
    if (self && !self->_isDisposed) throw;
  }
}

Task<> VerityQuestController::RestoreOrStartQuest(Self self) {
  // A copy, so the altar and the branches below go by the same step even if the record changes
  // during the wait.
  const State state = self->Record().state;
  // The altar comes first because the captured figure, the boss and the chest all take their place
  // from its cage point.
  co_await self->SpawnAltar(state);
  if (!self || self->_isDisposed) co_return;
  const engine::Node* point = self->CagePoint();
  if (state == State::Following) {
    self->SpawnFollower();
  } else if (state == State::Waiting) {
    // The capture is long over here, so the figure reacts to the player from the start;
    // CaptureVisuals passes false and turns this on later.
    SpawnCapturedVerityAt(self, {point->Position(), point->Rotation()}, true).Forget();
  } else if (state == State::BossSpawned) {
    self->SpawnBoss();
  } else if (state == State::BossKilled) {
    SpawnTasks::Observe(SpawnChest(self, point->Position()));
  }
}

Task<> VerityQuestController::SpawnAltar(State state) {
  // Both listeners are added before Starting is called, so an event raised during the start isn't
  // missed.
  _altarController = std::make_unique<VerityAltarController>(*_links.config.AltarConfig, _links.storage);
  _listeningToAltar.Add(_altarController->OnFollowerTriggeredEvent,
                        [this] { SpawnTasks::Observe(OnFollowerCapture(this)); });
  _listeningToAltar.Add(_altarController->OnTimerExpiredEvent, this,
                        &VerityQuestController::OnAltarTimerExpired);
  return VerityAltarController::Starting(
      _altarController.get(),
      {_links.map.GetAltarSpawnPointPosition(), _links.map.GetAltarSpawnPointRotation()}, state);
}

void VerityQuestController::SpawnFollower() {
  _followerController =
      std::make_unique<VerityFollowerController>(_links.playerHandler, *_links.config.FollowerConfig,
                                                 _links.unitManager, *_links.gamePlayHandler.EventMachine);
  _listeningToFollower.Add(_followerController->OnInteractedEvent, this,
                           &VerityQuestController::OnFollowerInteracted);
  _followerController
      ->Starting(_links.map.GetVeritySpawnPointPosition() + Vec3::Up() * VeritySpawnOffsetY,
                 _links.map.GetVeritySpawnPointRotation(), Record().isBecameFriends)
      .Forget();
}

// The listeners go first and the member is emptied before Stop, so whatever Stop sets off finds no
// follower here.
void VerityQuestController::StopFollower() {
  _listeningToFollower.Clear();
  if (auto follower = std::exchange(_followerController, nullptr)) follower->Stop();
}

// --- speaking to it ---

void VerityQuestController::OnFollowerInteracted() {
  if (_isPopupOpened || !CanShowPopup()) return;
  // The exchange returns the old value, so the storage is flushed at the first talk only.
  if (!std::exchange(Record().isBecameFriends, true)) _links.storage.Flush();
  ShowPopup(Record().state);
}

bool VerityQuestController::CanShowPopup() const {
  const state::ExplorationState& exploration = _links.playerMachine.ExplorationState;
  return exploration.IsActive() && !exploration.IsPause() &&
         _links.miniGameMachine.ExplorationState.IsActive();
}

void VerityQuestController::ShowPopup(State state) {
  if (_isDisposed || !_questPopup || _isPopupOpened || !CanShowPopup()) return;
  _isPopupOpened = true;
  _questPopup->Show(state);
  // Shown by whatever way, this pop-up settles the pending one, so the player isn't told twice.
  if (state == State::BossSpawned) _isTransformationPopupPending = false;
  _hold.Take({.player = state::PlayerPauseType::VerityQuest});
}

void VerityQuestController::ClosePopup() {
  // Does nothing unless a pop-up is open, so CompleteQuest and Dispose may call it blindly, and
  // the hold is released once for each time it was taken.
  if (!std::exchange(_isPopupOpened, false)) return;
  if (_questPopup) _questPopup->Hide();
  _hold.Release();
}

void VerityQuestController::OnGpsClicked() {
  if (const engine::Node* point = CagePoint()) _links.miniMapModule.SetMarker(*point);
  ClosePopup();
  OnGpsClickedEvent();
}

// --- the capture: nothing is stored until the door has shut ---

Task<> VerityQuestController::OnFollowerCapture(Self self) {
  // The ring may trigger again while a capture runs, or when the follower has already gone.
  if (self->_isDisposed || self->_isCapturing || !self->_followerController) co_return;
  VerityFollowerController& follower = *self->_followerController;
  if (!follower.TrySuspendForCapture()) {
    // The follower can't be caught now. Nothing has been changed yet, so resetting the trigger is
    // all it takes to allow another try.
    self->_altarController->ResetTrigger();
    co_return;
  }
  self->_isCapturing = true;
  try {
    // The pose must be copied before StopFollower, which destroys the follower and leaves the
    // reference above dangling.
    const Pose from{follower.GetPosition(), follower.GetRotation()};
    self->StopFollower();
    co_await PlayCaptureVisualsAsync(self, from);
    if (!self) co_return;
    if (!self->_isDisposed && self->_altarController) {
      // Reached even when the visuals failed, because PlayCaptureVisualsAsync keeps their errors
      // to itself: a broken animation costs the sight of the capture, not the progress.
      self->_altarController->CompleteCapture();
      self->OnFollowerCapturedEvent();
    }
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
  }
  // Also runs after a logged error; otherwise no later capture could begin.
  if (self) self->_isCapturing = false;
}

Task<> VerityQuestController::PlayCaptureVisualsAsync(Self self, Pose from) {
  try {
    co_await CaptureVisuals(self, from);
  } catch (...) {
    if (!self || self->_isDisposed) co_return;
    CrashLogger::LogException(std::current_exception());
    self->DestroyCapturedVerity();
  }
}

Task<> VerityQuestController::CaptureVisuals(Self self, Pose from) {
  // Takes `self` by reference, so each call sees whether the controller has gone since the last
  // wait.
  const auto isOver = [&self] { return !self || self->_isDisposed || !self->_altarController; };
  co_await SpawnCapturedVerityAt(self, from, false);
  if (isOver()) co_return;
  co_await VerityCapturedView::AnimateCaptureAsync(self->_verityCapturedView, self->CagePoint(),
                                                   self->_links.config.CapturedSound);
  if (isOver()) co_return;
  co_await self->_altarController->AnimateCloseDoorAsync();
  // Only behind the shut door does the figure begin to react to the player.
  if (self && self->_verityCapturedView) self->_verityCapturedView->StartReaction();
}

Task<> VerityQuestController::SpawnCapturedVerityAt(Self self, Pose place, bool reactToPlayer) {
  const VerityQuestConfig& config = self->_links.config;
  // The creator is kept in a member before the wait, so DestroyCapturedVerity can release it even
  // while the figure is still loading.
  self->_capturedVerityCreator =
      std::make_unique<core::LocalAssetGOReferenceCreator>(config.CapturedPrefabReference);
  engine::Node* made = co_await self->_capturedVerityCreator->InstantiateAsync({.pose = place});
  if (!self || self->_isDisposed) co_return;
  self->_verityCapturedView = made->GetComponent<VerityCapturedView>();
  if (!self->_verityCapturedView)
    throw engine::InvalidOperation("Captured Verity prefab is missing VerityCapturedView.");
  const engine::Node* point = self->CagePoint();
  // In a capture `place` is where the follower stood, so the rotation is taken from the cage, and
  // from `place` only if there is no cage.
  self->_verityCapturedView->Init(*config.FollowerConfig->BotConfig,
                                  point ? point->Rotation() : place.rotation, reactToPlayer);
}

void VerityQuestController::DestroyCapturedVerity() {
  if (auto creator = std::exchange(_capturedVerityCreator, nullptr)) creator->Release();
  _verityCapturedView.Clear();
}

// --- the boss ---

void VerityQuestController::OnAltarTimerExpired() {
  _altarController->InvokeBossSpawned();
  DestroyCapturedVerity();
  SpawnBoss();
  Store(State::BossSpawned);
  OnBossSpawnedEvent();
  constexpr float kFar = TransformationPopupMinDistance * TransformationPopupMinDistance;
  // At 30 m, 900 <= 900 returns and no pop-up will follow; at 40 m, 1600 > 900 leaves one pending
  // until the player has time for it.
  if (SqrDistanceToAltar() <= kFar) return;
  _isTransformationPopupPending = true;
}

void VerityQuestController::SpawnBoss() {
  _bossController =
      std::make_unique<VerityBossController>(_links.storage, *_links.config.BossConfig, _links.npcUnitManager,
                                             _links.playerHandler, CagePoint()->Position());
  // Listening starts before the spawning does, so no early event of the boss is lost.
  _listeningToBoss.Add(_bossController->OnBossKilledEvent, this, &VerityQuestController::OnBossKilled);
  _listeningToBoss.Add(_bossController->OnBossFirstDamagedEvent, [this] { OnBossFirstDamagedEvent(); });
  SpawnTasks::Observe(VerityBossController::Spawn(_bossController.get()));
}

void VerityQuestController::OnBossKilled(Vec3 position) {
  _isTransformationPopupPending = false;
  // Stored before the prize is paid. A restart in this state only puts the chest back, at the cage
  // point instead of where the boss fell, and pays nothing again.
  Store(State::BossKilled);
  _links.gamePlayHandler.PaycheckHandler->AddBossPrize("verity", _links.config.BossConfig->Prize);
  OnBossKilledEvent();
  SpawnTasks::Observe(SpawnChest(this, position));
}

Task<> VerityQuestController::SpawnChest(Self self, Vec3 position) {
  if (self->_isDisposed) co_return;
  self->_verityGiftCreator =
      std::make_unique<core::LocalAssetGOReferenceCreator>(self->_links.config.GiftReference);
  co_await self->_verityGiftCreator->InstantiateAsync({.pose = {position, {}}});
}

// He is told when he is far away, and at leisure.
void VerityQuestController::ShowPendingTransformationPopup() {
  const scene::GamePlayHandler& game = _links.gamePlayHandler;
  const bool isOpeningGifts = game.GiftsController && game.GiftsController->IsScreenOpen();
  // While one of these fails the pop-up stays pending, and the next frame tries again.
  if (!_isTransformationPopupPending || isOpeningGifts || !game.IsGamePlayReady() || !CanShowPopup() ||
      !player::IsAtLeisure(game))
    return;
  // Cleared before the distance is measured: a player who has come within 30 m by now isn't told
  // later either.
  _isTransformationPopupPending = false;
  constexpr float kFar = TransformationPopupMinDistance * TransformationPopupMinDistance;
  if (SqrDistanceToAltar() > kFar) ShowPopup(State::BossSpawned);
}

// --- every frame, and the end ---

void VerityQuestController::UpdateFrame() {
  if (_followerController) _followerController->UpdateFrame();
  if (_altarController) _altarController->UpdateFrame();
  if (_bossController) _bossController->UpdateFrame();
  if (_verityCapturedView) _verityCapturedView->UpdateReaction(_links.playerHandler.GetPosition());
  ShowPendingTransformationPopup();
  // A killed boss is kept until its release is complete, and is deleted here instead of in
  // OnBossKilled, which runs inside the boss's own event.
  if (!_bossController || !_bossController->IsDeathReleaseComplete()) return;
  _listeningToBoss.Clear();
  _bossController.reset();
}

bool VerityQuestController::IsBossReleasePending() const {
  return _bossController && _bossController->IsDeathReleasePending();
}

void VerityQuestController::CompleteQuest() {
  ClosePopup();
  _isTransformationPopupPending = false;
  // A second call still closes the pop-up above, but stores and stops nothing again.
  if (Record().state == State::Completed) return;
  Store(State::Completed);
  _listeningToAltar.Clear();
  if (auto altar = std::exchange(_altarController, nullptr)) altar->Stop();
  // The boss is left alone, so UpdateFrame can see its death through; the chest stays until
  // Dispose.
  StopFollower();
}

void VerityQuestController::Dispose() {
  if (_isDisposed) return;
  ClosePopup();
  // Set before the parts are stopped, so a coroutine that resumes from here on gives up instead of
  // building something new.
  _isDisposed = true;
  _listeningToPopup.Clear();
  _listeningToAltar.Clear();
  _listeningToBoss.Clear();
  StopFollower();
  if (auto altar = std::exchange(_altarController, nullptr)) altar->Stop();
  if (auto boss = std::exchange(_bossController, nullptr)) boss->Dispose();
  DestroyCapturedVerity();
  if (auto gift = std::exchange(_verityGiftCreator, nullptr)) gift->Release();
  _screenCreator.Release();
  _questPopup.Clear();
}

}  // namespace adventures
