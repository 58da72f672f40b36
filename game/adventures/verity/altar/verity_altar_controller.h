#pragma once
// The altar of the Verity quest and its clock, which goes on while the game is closed.

#include <memory>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/adventures/verity/verity_quest_storage.h"
#include "game/core/assets/local_asset_reference_creator.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/time/date_time.h"

namespace state {
template <class T>
class Storage;
}

namespace adventures {

class VerityAltarConfig;
class VerityAltarView;
class VerityTimerController;

class VerityAltarController : public engine::Tracked {
 public:
  static constexpr double TimerSaveInterval = 30;  // real seconds

  VerityAltarController(const VerityAltarConfig& config, state::Storage<VerityQuestStorage>& storage);
  ~VerityAltarController();

  engine::Event<> OnFollowerTriggeredEvent;  // it has come into the ring
  engine::Event<> OnTimerExpiredEvent;

  static engine::Task<> Starting(engine::Ref<VerityAltarController> self, engine::Pose place,
                                 VerityQuestState state);
  void UpdateFrame();
  engine::Node* GetVerityPoint() const;
  void CompleteCapture();  // stores it
  engine::Task<> AnimateCloseDoorAsync();
  void InvokeBossSpawned();
  void ResetTrigger();
  void Stop();

 private:
  void ApplyStateVisual(VerityQuestState state);
  void StartTimer();
  void OnTimerTicked(core::TimeSpan remaining);
  void SaveTimerProgress();
  void FlushTimerProgress();
  bool IsWaiting() const;

  const VerityAltarConfig& _config;
  state::Storage<VerityQuestStorage>& _storage;
  core::LocalAssetReferenceCreator<VerityAltarView> _creator;
  engine::Ref<VerityAltarView> _view;
  std::unique_ptr<VerityTimerController> _timerController;
  double _lastTimerSaveTime = 0;  // real time
  bool _isActive = false, _isStopped = false;
  core::Subscriptions _listening, _timerListening;
};

}  // namespace adventures
