#include "game/adventures/verity/altar/verity_altar_controller.h"

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/adventures/verity/altar/verity_altar_view.h"
#include "game/adventures/verity/verity_quest_config.h"
#include "game/adventures/verity/verity_timer_controller.h"
#include "game/state/storage/storage.h"

namespace adventures {

VerityAltarController::VerityAltarController(const VerityAltarConfig& config,
                                             state::Storage<VerityQuestStorage>& storage)
    : _config(config), _storage(storage), _creator(config.PrefabReference) {}

VerityAltarController::~VerityAltarController() { Stop(); }

engine::Task<> VerityAltarController::Starting(engine::Ref<VerityAltarController> self, engine::Pose place,
                                               VerityQuestState state) {
  if (self->_isActive || self->_isStopped) co_return;
  VerityAltarView* view = co_await self->_creator.InstantiateAsync({.pose = place});
  if (!self || self->_isStopped) co_return;
  self->_view = view;
  self->ApplyStateVisual(state);
  self->_listening.Add(view->OnFollowerTriggeredEvent,
                       [altar = self.Get()] { altar->OnFollowerTriggeredEvent(); });
  self->_isActive = true;
}

void VerityAltarController::ApplyStateVisual(VerityQuestState state) {
  if (state == VerityQuestState::Following) {
    _view->SetupAsWaitingForFollower();
  } else if (state == VerityQuestState::Waiting) {
    StartTimer();
    _view->SetupAsCaptured(_timerController->GetRemainingTime());
  } else if (state == VerityQuestState::BossSpawned) {
    _view->SetupAsBossSpawned();
  } else if (state == VerityQuestState::BossKilled) {
    _view->SetupAsBossKilled();
  }
}

void VerityAltarController::UpdateFrame() {
  if (_isActive && _view && _timerController) _timerController->UpdateFrame();
}

engine::Node* VerityAltarController::GetVerityPoint() const { return _view ? _view->VerityPoint() : nullptr; }

engine::Task<> VerityAltarController::AnimateCloseDoorAsync() {
  if (!_view) return engine::Task<>::Done();
  return VerityAltarView::AnimateCloseDoorAsync(_view, _config.SoundDoorClosing);
}

void VerityAltarController::InvokeBossSpawned() {
  if (_view) _view->SetupAsBossSpawned();
}
void VerityAltarController::ResetTrigger() {
  if (_view) _view->ResetTrigger();
}

// --- the wait ---

void VerityAltarController::CompleteCapture() {
  VerityQuestStorage& record = _storage.GetData();
  record.state = VerityQuestState::Waiting;
  record.captureTimestampTicks = record.timerCheckpointTimestampTicks = VerityTimerController::UtcNow().ticks;
  record.timerElapsedSeconds = 0;
  _storage.Flush();
  StartTimer();
  if (_view) _view->SetupAsCaptured(_timerController->GetRemainingTime());
}

void VerityAltarController::StartTimer() {
  if (_timerController) return;
  const VerityQuestStorage& record = _storage.GetData();
  _timerController = std::make_unique<VerityTimerController>(_config.WaitingDurationHours);
  _timerListening.Add(_timerController->OnTimerExpiredEvent, [this] { OnTimerExpiredEvent(); });
  _timerListening.Add(_timerController->OnTimerTickedEvent, this, &VerityAltarController::OnTimerTicked);
  _timerController->Starting(record.captureTimestampTicks, record.timerCheckpointTimestampTicks,
                             record.timerElapsedSeconds);
  _timerListening.Add(_storage.OnBeforeSaveEvent, this, &VerityAltarController::SaveTimerProgress);
  _timerListening.Add(engine::TheApplication().OnFocus, [this](bool) { FlushTimerProgress(); });
  _timerListening.Add(engine::TheApplication().OnQuit, this, &VerityAltarController::FlushTimerProgress);
  SaveTimerProgress();
  _storage.RequestFlush();
  if (_view) _view->UpdateTimerText(_timerController->GetRemainingTime());
}

void VerityAltarController::OnTimerTicked(core::TimeSpan remaining) {
  if (IsWaiting() && engine::TheClock().RealTime() - _lastTimerSaveTime >= TimerSaveInterval)
    _storage.RequestFlush();
  if (_view) _view->UpdateTimerText(remaining);
}

bool VerityAltarController::IsWaiting() const {
  return _timerController && _storage.GetData().state == VerityQuestState::Waiting;
}

// Before every write of the record.
void VerityAltarController::SaveTimerProgress() {
  if (!IsWaiting()) return;
  const VerityTimerController::Checkpoint checkpoint = _timerController->GetCheckpoint();
  _storage.GetData().timerCheckpointTimestampTicks = checkpoint.utcTicks;
  _storage.GetData().timerElapsedSeconds = checkpoint.elapsedSeconds;
  _lastTimerSaveTime = engine::TheClock().RealTime();
}

void VerityAltarController::FlushTimerProgress() {
  if (IsWaiting()) _storage.Flush();
}

void VerityAltarController::Stop() {
  if (std::exchange(_isStopped, true)) return;
  _listening.Clear();
  _creator.Release();
  FlushTimerProgress();
  _timerListening.Clear();
  _timerController.reset();
  _view.Clear();
  _isActive = false;
}

}  // namespace adventures
