#pragma once
// Turns a completed order into pay and mastery: it opens the rewards screen, lets adverts multiply what is shown, and
// pays when the screen closes, or at the next start of the city when the game has ended before.

#include "engine/async/routine.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/screens/windows/window_hold.h"
#include "game/minigames/orders/order_complete_data.h"
#include "game/minigames/rewards/job_vehicle_swap.h"
#include "game/minigames/rewards/rewards_screen_data.h"
#include "game/scene/objects/pausable.h"

namespace scene {
class PaycheckHandler;
class UIGameHandler;
}  // namespace scene

namespace minigames {

class MasteringHandler;
class MiniGameMachine;
class MiniGameRewardsScreenPresenter;

class MiniGameHandler : public engine::Tracked, public scene::IPausable {
 public:
  static constexpr const char *PlacementId = "gameplay_autoshow", *ScreenId = "minigame_order_complete";
  using Job = core::MiniGameType;
  using ScreenData = MiniGameRewardsScreenData;

  struct Links {
    MiniGameMachine& miniGames;
    state::InventoryMachine& inventory;
    scene::PaycheckHandler& paycheck;
    JobVehicleSwap::Links vehicles;
    state::GameMachine& gameMachine;
    core::ICoroutineHandler& coroutines;
    const scene::UIGameHandler& screens;
  };
  MiniGameHandler(MiniGameProvider& provider, state::EventMachine& events, MasteringHandler& mastering);
  ~MiniGameHandler() override;
  void Init(const Links& links);
  void AddListeners();
  void RemoveListeners();

  engine::Event<const ScreenData&> OnScreenOpenedEvent, OnRewardsMultipliedEvent;
  engine::Event<const ScreenData&, bool /*isUserAction*/, bool /*isSilent*/> OnScreenClosedEvent;
  engine::Event<const ScreenData&, int /*level*/, bool /*hasReward*/> OnLevelUpgradedEvent;

  bool IsRewardsScreenOpened() const;  // the jobs make no new orders meanwhile
  bool IsRewardsMultiplied() const { return _multiplicationCount > 1; }
  const MiniGameServiceData& GetData() const;
  const MasteringHandler& Mastering() const { return _mastering; }
  const MiniGameData* GetMiniGameData(Job job) const;              // null for what is no job
  const MiniGameLevelReward* GetReward(Job job, int level) const;  // null when that level gives none

  void Pause() override;
  void Resume() override { _hold.Release(); }
  bool IsPaused() const override { return _hold.IsHeld(); }

 private:
  int GetRewardLevel(Job job, size_t index) const;
  void OnOrderComplete(const OrderCompleteData& order);
  void PutOffScreen();
  engine::Routine OpenLater();
  engine::Routine HoldGame();
  void ListRewards();
  void PayOwed();
  void OnMultiply();
  void Multiply();
  void OnScreenClosed(bool isUserAction, bool isSilent);
  void AnnounceLevels(int before);
  void TryReplaceVehicles(Job job);

  MiniGameProvider& _provider;
  state::EventMachine& _events;
  MasteringHandler& _mastering;
  std::optional<Links> _links;
  std::optional<JobVehicleSwap> _swap;
  std::unique_ptr<MiniGameRewardsScreenPresenter> _screen;
  std::shared_ptr<const OrderCompleteData> _orderData;  // the one that is being rewarded
  ScreenData _screenData;
  int _multiplicationCount = 1;
  core::WindowHold _hold;
  bool _isPutOff = false;  // the screen, until he is out of prison or hospital
  core::Subscriptions _listening;
};

}  // namespace minigames
