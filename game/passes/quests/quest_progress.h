#pragma once

#include <algorithm>
#include <utility>

namespace passes {

// How far a quest is. Once finished it stays so.
class QuestProgress {
 public:
  QuestProgress() = default;
  QuestProgress(int count, int target) : _targetCount(target), _finished(count >= target) {
    Store(count), _popValue = _playerCount;
  }

  void Increment(int amount) { SetPlayerCount(_playerCount + std::min(amount, _targetCount)); }
  void SetPlayerCount(int count) {
    if (_finished) return;
    Store(count);
    CheckFinishState();
  }
  void SetTargetCount(int target) { _targetCount = target; }
  void CheckFinishState() { _finished = _finished || _playerCount >= _targetCount; }

  bool IsFinished() const { return _finished; }
  int GetTargetCount() const { return _targetCount; }
  int GetPlayerCount() const { return _playerCount; }
  float GetPercent() const {  // 0 to 1
    return _targetCount > 0 ? std::clamp(float(_playerCount) / float(_targetCount), 0.0f, 1.0f) : 1;
  }
  // What it was when this was last asked: screens run from there to the new count.
  int GetPopValue() { return std::exchange(_popValue, _playerCount); }

 private:
  void Store(int count) { _playerCount = std::clamp(count, 0, std::max(0, _targetCount)); }

  int _targetCount = 0, _playerCount = 0, _popValue = 0;
  bool _finished = true;
};

}  // namespace passes
