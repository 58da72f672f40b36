#pragma once
// The jobs' settings, their saving and their adverts, for the whole run.

#include <functional>

#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace state {
struct OwedReward;
}

namespace minigames {

class MiniGameProvider {
 public:
  explicit MiniGameProvider(MiniGameServiceData* data) : _data(data) {}
  void Initialize(state::SaveMachine& saveMachine, state::PlayerProvider& playerProvider,
                  services::AdvertsProvider& advertsProvider);

  const MiniGameServiceData& GetData() const { return *_data; }
  void Save();
  // What the open rewards screen will pay. It is on the disk when this returns, so that a game that ends there owes it
  // to the next one.
  void Owe(const state::OwedReward& reward);
  // Struck out by the same write as the pay: call Save when that is in his record and inventory.
  state::OwedReward TakeOwed();

  void PreloadCompleteInterstitial();
  void CancelCompleteInterstitialPreload();
  void ShowCompleteInterstitial(core::MiniGameType type);
  void ShowMultiplicationRewarded(core::MiniGameType type, std::function<void()> onRewarded);

 private:
  MiniGameServiceData* _data;
  state::SaveMachine* _saveMachine = nullptr;
  state::PlayerProvider* _playerProvider = nullptr;
  services::AdvertsProvider* _advertsProvider = nullptr;
};

}  // namespace minigames
