/*
 * Passes the jobs' requests to save, to note an owed reward and to show adverts on to three
 * helpers that are held as plain pointers. These are null until Initialize, which must therefore
 * come before every other call except GetData. A reward goes through Owe, then TakeOwed, then
 * Save, with the pay booked between the last two.
 */
#include "game/minigames/mini_game_provider.h"

#include "game/core/config/config_provider.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/player_record/player_data.h"
#include "game/state/player_record/player_provider.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"

namespace minigames {

using core::InterStyle;
using services::AdvertsPlacements;

// Asked anew for each advert, and read from the config provider, not from the field of the same
// name in _data.
static bool IgnoresCooldown() {
  return core::ConfigProvider::Config->MiniGameConfig.showInterWithoutCooldown;
}

void MiniGameProvider::Initialize(state::SaveMachine& saveMachine, state::PlayerProvider& playerProvider,
                                  services::AdvertsProvider& advertsProvider) {
  _saveMachine = &saveMachine;
  _playerProvider = &playerProvider;
  _advertsProvider = &advertsProvider;
}

void MiniGameProvider::Save() {
  _saveMachine->InventoryStorage->Flush();
  _playerProvider->Save();
}

void MiniGameProvider::Owe(const state::OwedReward& reward) {
  _saveMachine->PlayerStorage->GetData().owedReward = reward;
  _saveMachine->PlayerStorage->Flush();
}

state::OwedReward MiniGameProvider::TakeOwed() {
  // The exchange leaves a default reward behind, so a second call cannot hand out the same one
  // again.
  const state::OwedReward owed = std::exchange(_saveMachine->PlayerStorage->GetData().owedReward, {});
  if (owed.job != -1)
    _saveMachine->PlayerStorage->RequestFlush();  // whatever is written first takes it along
  return owed;
}

void MiniGameProvider::PreloadCompleteInterstitial() {
  // Without the flag nothing is loaded ahead; the cancel below does not look at the flag.
  if (IgnoresCooldown()) _advertsProvider->PreloadInterstitialForced();
}

void MiniGameProvider::CancelCompleteInterstitialPreload() {
  _advertsProvider->CancelInterstitialForcedPreload();
}

void MiniGameProvider::ShowCompleteInterstitial(core::MiniGameType type) {
  InterStyle style =
      IgnoresCooldown() ? InterStyle::Instant | InterStyle::WithoutCooldown : InterStyle::Instant;
  _advertsProvider->ShowInterstitial(AdvertsPlacements::MiniGameRewardsScreenClosed(type), nullptr, style);
}

void MiniGameProvider::ShowMultiplicationRewarded(core::MiniGameType type, std::function<void()> onRewarded) {
  _advertsProvider->ShowRewarded(AdvertsPlacements::MiniGameRewardMultiply(type), std::move(onRewarded));
}

}  // namespace minigames
