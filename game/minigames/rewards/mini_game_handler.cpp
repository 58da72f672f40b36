#include "game/minigames/rewards/mini_game_handler.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/time_scale_provider.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/mini_game_provider.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/minigames/rewards/rewards_screen_presenter.h"
#include "game/npc/spawning/groups/scene_spawners.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/gameplay/time_scale_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/player_data.h"
#include "game/state/storage/trade.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace minigames {

using core::WordIDs;
using Self = MiniGameHandler;

Self::MiniGameHandler(MiniGameProvider& provider, state::EventMachine& events, MasteringHandler& mastering)
    : _provider(provider),
      _events(events),
      _mastering(mastering),
      _screen(std::make_unique<MiniGameRewardsScreenPresenter>(*this, events)) {}

Self::~MiniGameHandler() = default;

void Self::Init(const Links& links) {
  _links.emplace(links);
  _swap.emplace(links.vehicles);
}

void Self::AddListeners() {
  _listening.Add(_events.OnOrderComplete, this, &Self::OnOrderComplete);

  auto preloadsAdvert = [this](auto& started, auto& cancelled) {
    _listening.Add(started, [this](auto&) { _provider.PreloadCompleteInterstitial(); });
    _listening.Add(cancelled, [this](auto&) { _provider.CancelCompleteInterstitialPreload(); });
  };
  MiniGameMachine& jobs = _links->miniGames;
  preloadsAdvert(jobs.TaxiState.OnEnterOrderEvent, jobs.TaxiState.OnCancelOrderEvent);
  preloadsAdvert(jobs.AmbulanceState.OnEnterPickingEvent, jobs.AmbulanceState.OnCancelOrderEvent);
  preloadsAdvert(jobs.HunterState.OnEnterOrderEvent, jobs.HunterState.OnCancelOrderEvent);
  preloadsAdvert(jobs.KitchenState.OnEnterOrderEvent, jobs.KitchenState.OnCancelOrderEvent);

  _listening.Add(_screen->OnOpenedEvent, [this](const ScreenData& data) { OnScreenOpenedEvent(data); });
  _listening.Add(_screen->OnClosedEvent,
                 [this](auto&, bool isUserAction, bool isSilent) { OnScreenClosed(isUserAction, isSilent); });
  _listening.Add(_screen->OnMultiplyEvent, this, &Self::OnMultiply);
  _listening.Add(_screen->OnVisibleEvent, [this] { _links->coroutines.StartCoroutine(HoldGame()); });
  for (state::BaseState* fate : std::initializer_list<state::BaseState*>{&_links->gameMachine.ArrestedState,
                                                                         &_links->gameMachine.KilledState}) {
    _listening.Add(fate->OnEnterStateEvent, this, &Self::PutOffScreen);
    _listening.Add(fate->OnExitStateEvent, [this] { _links->coroutines.StartCoroutine(OpenLater()); });
  }
  _listening.Add(_links->vehicles.ranks.OnStartedEvent, [this] {
    if (!_orderData) PayOwed();  // of a game that ended before its rewards screen did
    for (Job job : {Job::Taxi, Job::Kitchen, Job::Hunter, Job::Ambulance}) TryReplaceVehicles(job);
  });
}

// Who quits with the rewards before him has earned them all the same.
void Self::RemoveListeners() {
  _listening.Clear();
  if (std::exchange(_orderData, nullptr)) PayOwed();
  _screen->Close(false, true);
  Resume();
}

// --- questions ---

bool Self::IsRewardsScreenOpened() const { return _screen->IsOpened(); }
const MiniGameServiceData& Self::GetData() const { return _provider.GetData(); }

const MiniGameData* Self::GetMiniGameData(Job job) const {
  switch (job) {
    case Job::Taxi:
      return GetData().taxiData;
    case Job::Kitchen:
      return GetData().kitchenData;
    case Job::Hunter:
      return GetData().policeData;
    case Job::Ambulance:
      return GetData().ambulanceData;
    default:
      return nullptr;
  }
}

int Self::GetRewardLevel(Job job, size_t index) const {
  const std::vector<int>& levels = _mastering.GetConfig(job)->rewardsLevels;
  return index < levels.size() ? levels[index] : GetMiniGameData(job)->levelRewards[index].level;
}

const MiniGameLevelReward* Self::GetReward(Job job, int level) const {
  const MiniGameData* data = GetMiniGameData(job);
  for (size_t i = 0; data && i < data->levelRewards.size(); ++i) {
    if (GetRewardLevel(job, i) == level) return &data->levelRewards[i];
  }
  return nullptr;
}

// The screen itself frees the mouse, and holds back the notices of new levels.
void Self::Pause() {
  _hold.Take({.player = state::PlayerPauseType::Shop, .time = true, .mouse = false, .notices = false});
}

// --- the screen ---

void Self::OnOrderComplete(const OrderCompleteData& order) {
  Job job = order.MiniGameType;
  if (!GetMiniGameData(job) || !_mastering.GetLevel(job)) return;
  _screen->Close(false, false);  // pays what may still be open
  PayOwed();

  _orderData = std::make_shared<OrderCompleteData>(order);
  _multiplicationCount = 1;
  _screenData = {};
  _screenData.ScreenId = ScreenId, _screenData.PlacementId = PlacementId;
  _screenData.MiniGameType = job;
  _screenData.Job = GetMiniGameData(job);
  _screenData.MiniGameData = _mastering.GetConfig(job);
  _screenData.CurrentLevel = _mastering.GetLevel(job)->Level;
  _screenData.PreviousXp = _mastering.GetCurrentLevelSumXp(job);
  _screenData.TotalXp = _mastering.GetTotalXp(job);
  ListRewards();
  const state::GameMachine& game = _links->gameMachine;
  _isPutOff = game.ArrestedState.IsActive() || game.KilledState.IsActive();
  if (!_isPutOff) _screen->Open(_screenData);
}

// An arrest in the moment in which it opens: it would lie over the banner.
void Self::PutOffScreen() {
  if (!_orderData || IsPaused()) return;
  auto order = std::exchange(_orderData, nullptr);  // or closing would pay it
  _screen->Close(false, true);
  _orderData = std::move(order);
  _isPutOff = true;
}

engine::Routine Self::OpenLater() {
  constexpr float kFade = 0.5f;  // s; the screen pauses the game, and with it whatever covers the street
  const engine::Ref self(this);
  co_yield engine::Wait::Seconds(kFade);
  if (self && _orderData && std::exchange(_isPutOff, false)) _screen->Open(_screenData);
}

// The wipe of a journey stands still in a pause, and would lie over the screen for ever.
engine::Routine Self::HoldGame() {
  const engine::Ref self(this);
  while (self && _links->screens.IsFaded()) co_yield engine::Wait::Frame();
  if (self && !IsPaused() && _screen->IsOpened()) Pause();
}

// All of the screen's data that depends on the multiplier, and the debt.
void Self::ListRewards() {
  const OrderCompleteData& order = *_orderData;
  int times = _multiplicationCount;
  _screenData.DeltaXp = times * _mastering.GetXpByStars(order.MiniGameType, order.Stars);
  _screenData.CurrentXp = _mastering.GetCurrentLevelSumXp(order.MiniGameType) + _screenData.DeltaXp;
  _screenData.Multiplier = times + 1;

  const state::InventoryMachine& inventory = _links->inventory;
  auto& rewards = _screenData.OrderRewards;
  rewards = {{WordIDs::payment, inventory.GetMoneyItem(), times * order.Price},
             {WordIDs::bonus, inventory.GetMoneyItem(), times * order.Bonus},
             {WordIDs::currency_token, inventory.GetTokenItem(), times * order.Token}};
  std::erase_if(rewards, [](const MiniGameOrderReward& reward) { return reward.Count <= 0; });
  rewards.push_back({WordIDs::job_new_progression_resource, inventory.GetXpItem(), _screenData.DeltaXp});
  _provider.Owe({int(order.MiniGameType), times * order.Price, times * order.Bonus, times * order.Token,
                 _screenData.DeltaXp});
}

void Self::PayOwed() {
  const state::Trade trade;  // the end of the debt, and what it pays
  const state::OwedReward owed = _provider.TakeOwed();
  const Job job = Job(owed.job);
  if (!GetMiniGameData(job)) return;
  _mastering.IncrementXp(job, owed.xp);
  _links->paycheck.AddMiniGameReward(
      job, {.SoftAmount = owed.money, .SoftBonus = owed.bonus, .TokenAmount = owed.tokens});
  _provider.Save();
}

void Self::OnMultiply() {
  if (!_orderData) return;
  _provider.ShowMultiplicationRewarded(_orderData->MiniGameType,
                                       [self = engine::Ref(this), order = _orderData] {
                                         if (self && self->_orderData == order) self->Multiply();
                                       });
}

void Self::Multiply() {
  ++_multiplicationCount;
  _screenData.PreviousXp = _screenData.CurrentXp;
  ListRewards();
  _screen->UpdateData(_screenData);
  OnRewardsMultipliedEvent(_screenData);
}

void Self::OnScreenClosed(bool isUserAction, bool isSilent) {
  std::shared_ptr<const OrderCompleteData> order = std::exchange(_orderData, nullptr);
  if (!order) return;
  Job job = order->MiniGameType;
  int levelBefore = _mastering.GetLevel(job)->Level;
  PayOwed();
  OnScreenClosedEvent(_screenData, isUserAction, isSilent);
  AnnounceLevels(levelBefore);

  if (!IsRewardsMultiplied()) _provider.ShowCompleteInterstitial(job);
  _provider.CancelCompleteInterstitialPreload();
  _multiplicationCount = 1;
  Resume();
}

// --- levels ---

void Self::AnnounceLevels(int before) {
  Job job = _screenData.MiniGameType;
  bool isRewarded = false;
  for (int level = before + 1, reached = _mastering.GetLevel(job)->Level; level <= reached; ++level) {
    bool hasReward = GetReward(job, level);
    isRewarded |= hasReward;
    OnLevelUpgradedEvent(_screenData, level, hasReward);
  }
  if (isRewarded) TryReplaceVehicles(job);
}

void Self::TryReplaceVehicles(Job job) {
  const MiniGameData* data = GetMiniGameData(job);
  std::optional<LevelModel> reached = _mastering.GetLevel(job);
  if (!data || !reached) return;
  const MiniGameLevelReward* best = nullptr;
  int bestLevel = -1;
  for (size_t i = 0; i < data->levelRewards.size(); ++i) {
    int level = GetRewardLevel(job, i);
    if (level >= bestLevel && level <= reached->Level) best = &data->levelRewards[i], bestLevel = level;
  }
  auto* state = dynamic_cast<VehicleJobState*>(_links->miniGames.GetState(job));
  if (best) npc::SpawnTasks::Observe(_swap->Swap(state, *best));
}

static const scene::SceneObject<MiniGameHandler> row(
    "MiniGameHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<Self>(*game.ProviderContainer->MiniGameProvider, *game.EventMachine,
                                    *game.MasteringHandler);
    },
    [](scene::GamePlayHandler& game, Self& self) {
      self.Init({*game.MiniGameMachine,
                 *game.InventoryMachine,
                 *game.PaycheckHandler,
                 {*game.PlayerMachine, *game.Find<npc::VehiclesStaticSpawner>(),
                  *game.Find<vehicles::ManualSpawnerController>(), game.Find<npc::SpawnManager>()->Car},
                 *game.Machine,
                 game,
                 *game.UIGameHandler});
      game.TimeScaleHandler->Register(&self);
    },
    &scene::GamePlayHandler::MiniGameHandler);

}  // namespace minigames
