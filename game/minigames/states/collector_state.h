#pragma once
// The collector's run against the clock: not yet started, started, finished; once for each visit. Reports that don't
// fit are ignored.

#include <optional>

#include "game/state/modes/base_state.h"

namespace minigames {

struct CollectorStartData {
  int CurrentMaximum = 0;  // things of a full run
  int PlayerRecord = 0;
  float TimeLimit = 0;  // seconds
  float StartTime = 0;  // game time; each thing moves it on by its bonus
};

struct CollectorCollectData {
  float BonusTime = 0;  // seconds
  int Delta = 1;
};

struct CollectorFinishData {
  int PlayerCount = 0;
  int PlayerRecord = 0;  // after this run
  int PlayerRewardXp = 0, PlayerRewardMoney = 0;
  float Progress = 0;  // 0 to 1
  bool IsRecord = false, IsTimeOut = false, IsLeave = false;
  float RemainingTime = 0;
};

class CollectorState final : public state::BaseState {
 public:
  engine::Event<const CollectorStartData&> OnStartCollectingEvent;
  engine::Event<const CollectorFinishData&> OnFinishCollectingEvent;
  engine::Event<const CollectorCollectData&> OnCollectEvent;

  const std::optional<CollectorStartData>& StartData() const { return _startData; }
  const std::optional<CollectorFinishData>& FinishData() const { return _finishData; }
  int CollectedCount() const { return _collectedCount; }
  float RemainingTime() const;  // 0 before the start
  bool IsCollectingStarted() const { return _startData.has_value(); }
  bool IsCollectingFinished() const { return _finishData.has_value(); }
  bool IsCollectingActive() const { return IsCollectingStarted() && !IsCollectingFinished(); }
  bool IsAllCollected() const { return _startData && _collectedCount >= _startData->CurrentMaximum; }
  bool IsTimeOut() const { return IsCollectingActive() && RemainingTime() <= 0; }

  void OnEnterState() override;
  void OnStartCollecting(const CollectorStartData& data);
  void OnCollect(const CollectorCollectData& data);
  void OnFinishCollecting(const CollectorFinishData& data);

 private:
  std::optional<CollectorStartData> _startData;
  std::optional<CollectorFinishData> _finishData;
  int _collectedCount = 0;
};

}  // namespace minigames
