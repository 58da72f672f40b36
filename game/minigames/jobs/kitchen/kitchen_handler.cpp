/*
 * Joins the kitchen's stations, the player's hands and the job state by events. A station's
 * trigger takes the item from the player and places it; the placed event then marks it used and
 * tells the game machine, whose state events open and close the stages. Four workers do what goes
 * on with time: waiting for an order, running it, baking and counting down an absence. The monitor
 * measures progress and the units hand out the items, both kept in step from here.
 */
#include "game/minigames/jobs/kitchen/kitchen_handler.h"

#include <cmath>

#include "game/core/base/selecting.h"
#include "game/minigames/jobs/kitchen/kitchen_entry_interaction.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/rewards/mini_game_handler.h"
#include "game/player/player_handler.h"
#include "game/weapons/kit/item_manager.h"

namespace minigames {

using engine::Routine;
using Self = KitchenHandler;

constexpr auto kJob = core::MiniGameType::Kitchen;

Self::KitchenHandler(core::ICoroutineHandler& coroutines, const KitchenBindings& bindings,
                     const KitchenManagerData& data)
    : _bindings(bindings),
      _settings(*data.settings),
      _monitor(_settings),
      _units(_settings, _bindings),
      _waitingWorker(&coroutines, _settings.waitingWorker),
      _orderWorker(&coroutines, _settings.orderWorker),
      _cookingWorker(&coroutines, _settings.cookingWorker),
      _leaveWorker(&coroutines, _settings.leaveWorker) {}

// The Follow methods and the workers use the pointers and references set here, so this has to run
// before AddListeners.
void Self::Init(const JobWorld& world, player::Grabber& grabber, weapons::ItemManager& hands,
                KitchenEntryInteraction& entry) {
  _world.emplace(world);
  _targetHandler.emplace(world);
  _game = &world.machine;
  _state = &_game->KitchenState;
  _entry = entry;
  _hands = hands;
  _units.Init(grabber, world.player);
  _bindings.room->Init(world.player);
  _bindings.constructionPlace->Init(_settings);
  _bindings.cookingPlace->Init(_settings);
  _bindings.packingPlace->Init(_settings);
  _bindings.deliveryPlace->Init(_settings);
  // Only WorkWaiting can pause, as a coroutine. The other three do their work in one go, and the
  // comma hands the worker an empty Routine.
  _waitingWorker.SetProcessCallback([this] { return WorkWaiting(); });
  _orderWorker.SetProcessCallback([this] { return WorkOrder(), Routine(); });
  _cookingWorker.SetProcessCallback([this] { return WorkCooking(), Routine(); });
  _leaveWorker.SetProcessCallback([this] { return WorkLeave(), Routine(); });
}

void Self::AddListeners() {
  FollowTable();
  FollowOven();
  FollowPacking();
  FollowJob();
  KeepHandsFree();
  FollowStages();
  _entry->AddListeners();
  _targetHandler->AddListeners();
  _units.AddListeners();
}

void Self::RemoveListeners() {
  _listening.Clear();
  if (_entry) _entry->RemoveListeners();
  if (_targetHandler) _targetHandler->RemoveListeners();
  _units.RemoveListeners();
}

// --- the job ---

void Self::FollowJob() {
  _listening.Add(_state->OnEnterStateEvent, [this] {
    _bindings.room->StartStage();
    // Each new job starts with this cleared, so that its first order can come without the wait.
    _isFirstOrderCreated = false;
  });
  // The job can end in the middle of an order or of an absence, so each worker is stopped here and
  // the items go back, whatever stage was reached.
  _listening.Add(_state->OnExitStateEvent, [this] {
    _bindings.room->FinishStage();
    for (core::Worker* worker : {&_waitingWorker, &_orderWorker, &_cookingWorker, &_leaveWorker})
      worker->Stop();
    _units.ReleaseAllGroups();
  });
  _listening.Add(_state->OnEnterWaitingEvent, &_waitingWorker, &core::Worker::Start);
  _listening.Add(_state->OnExitWaitingEvent, &_waitingWorker, &core::Worker::Stop);

  _listening.Add(_state->OnEnterOrderEvent, [this](const KitchenOrderPtr& order) {
    // The monitor takes up the order before the worker starts, because WorkOrder asks it for the
    // progress.
    _monitor.StartNewOrder(*order);
    _orderWorker.Start();
  });
  // A cancelled order and a completed one are cleared up alike.
  auto endOrder = [this](const KitchenOrderPtr&) {
    _orderWorker.Stop();
    _units.ReleaseAllGroups();
  };
  _listening.Add(_state->OnCancelOrderEvent, endOrder);
  _listening.Add(_state->OnCompleteOrderEvent, endOrder);

  _listening.Add(_bindings.room->OnPlayerEnterTrigger, _game, &MiniGameMachine::KitchenEnterRoom);
  _listening.Add(_bindings.room->OnPlayerExitTrigger, _game, &MiniGameMachine::KitchenLeaveRoom);
  // From the doorway he can get into a car, and the trigger does not see him go then.
  _listening.Add(_world->player.OnPlayerVehicleEnterEvent, [this] {
    // If the trigger has already reported him gone, a second leave is not sent.
    if (!_state->IsOutOfRoom()) _game->KitchenLeaveRoom();
  });
  _listening.Add(_state->OnLeaveRoomEvent, &_leaveWorker, &core::Worker::Start);
  _listening.Add(_state->OnEnterRoomEvent, &_leaveWorker, &core::Worker::Stop);
}

// A cook's weapon is put away while he is at work in the room.
void Self::KeepHandsFree() {
  auto putAway = [this] { _hands->SetHidden(true); };
  auto takeOut = [this] {
    // In the water his hands are not the kitchen's to fill.
    if (_hands && !_world->player.IsSwimming()) _hands->SetHidden(false);
  };
  _listening.Add(_state->OnEnterStateEvent, putAway);
  _listening.Add(_state->OnEnterRoomEvent, putAway);
  // His weapon returns both when he steps out of the room and when the job ends, since the job can
  // end while he is still inside.
  _listening.Add(_state->OnLeaveRoomEvent, takeOut);
  _listening.Add(_state->OnExitStateEvent, takeOut);
}

void Self::FollowStages() {
  _listening.Add(_state->OnEnterConstructionEvent, [this] {
    _units.SpawnIngredients();
    // The meal is made anew with each construction stage. The oven's listeners and WorkCooking use
    // the same one through _meal, so it must exist before the baking begins.
    _meal = _units.SpawnMeal();
    _bindings.constructionPlace->StartStage(*_meal);
    ShowNextIngredient();
  });
  _listening.Add(_state->OnExitConstructionEvent, [this] { _bindings.constructionPlace->FinishStage(); });
  _listening.Add(_state->OnEnterCookingEvent, [this] { _bindings.cookingPlace->StartStage(); });
  _listening.Add(_state->OnExitCookingEvent, [this] {
    _cookingWorker.Stop();
    _bindings.cookingPlace->FinishStage();
  });
  _listening.Add(_state->OnEnterPackingEvent, [this] { _bindings.packingPlace->StartStage(); });
  _listening.Add(_state->OnExitPackingEvent, [this] { _bindings.packingPlace->FinishStage(); });
  _listening.Add(_state->OnEnterDeliveryEvent, [this] { _bindings.deliveryPlace->StartStage(); });
  _listening.Add(_state->OnExitDeliveryEvent, [this] { _bindings.deliveryPlace->FinishStage(); });
}

// Picks a difficulty by weight and a recipe from it, and works out time and pay. Five ingredients
// at 8 seconds and four stages at 10 make 80 seconds; a difficulty multiplier of 1.5 makes that
// 120, before the world's own time rate.
KitchenOrderPtr Self::CreateOrder() {
  const KitchenOrderDifficulty& difficulty = core::Selecting::SelectOneByWeights(_settings.orderDifficulties);
  const KitchenOrderRecipe& recipe = difficulty.GetRecipe();
  float ingredients = _settings.SecondsPerIngredient() * float(recipe.ingredients.size());
  float stages = _settings.SecondsPerStage() * float(_settings.stagesCount);
  float time = (ingredients + stages) * difficulty.GetTimeMultiplier();
  OrderRates rates = _world->RatesOf(kJob, difficulty.tokensReward);
  _isFirstOrderCreated = true;

  // Pay is rounded down: a price of 25 at a rate of 1.5 gives 37, not 37.5.
  auto order =
      std::make_shared<KitchenOrder>("kitchen_order", int(std::floor(rates.pay * float(recipe.GetPrice()))));
  // The order points to the recipe and the difficulty and does not copy them, so both have to
  // outlive it.
  order->Recipe = &recipe;
  order->Difficulty = &difficulty;
  order->Gold = _settings.orderGoldReward;
  order->Token = rates.tokens;
  order->Time = time * rates.time;
  return order;
}

// --- the stations ---

void Self::ShowNextIngredient() {
  // The item he is to fetch and the icon over the table come from the same answer of the monitor,
  // so they agree.
  const KitchenIngredientData& wanted = _monitor.GetWantedIngredient();
  _units.MakeActive(wanted);
  _bindings.constructionPlace->ChangeIcon(wanted.icon);
}

void Self::FollowTable() {
  KitchenConstructionPlace& table = *_bindings.constructionPlace;
  _listening.Add(table.OnIngredientDetected, [this, &table](KitchenIngredientView& ingredient) {
    // An ingredient that is not the wanted one, or is already on a pizza, stays in his hands.
    if (!_monitor.IsValidIngredient(ingredient.data) || _units.IsUsedIngredient(ingredient)) return;
    // He has to let go before the table takes the item over, or both would hold it.
    _units.TryUnGrab(ingredient.GetNode());
    table.Place(ingredient, _units.SpawnExtras(*table.GetMeal(), ingredient));
  });
  _listening.Add(table.OnIngredientPlaced, [this](KitchenIngredientView& ingredient) {
    _units.UseIngredient(ingredient);
    // The finished ingredient is reported before SetNextIngredient moves the monitor on. After the
    // last one there is nothing left to show, and the job goes on to the oven.
    _game->KitchenCompleteConstructionIngredient(_monitor.GetCurrentIngredient());
    _monitor.SetNextIngredient();
    _monitor.IsConstructionComplete() ? _game->KitchenCooking() : ShowNextIngredient();
  });
}

void Self::FollowOven() {
  KitchenCookingPlace& oven = *_bindings.cookingPlace;
  _listening.Add(oven.OnMealEnterTrigger, [this, &oven](KitchenMealView& meal) {
    _units.TryUnGrab(meal.GetNode());
    oven.Place(meal);
  });
  // The meal can leave the oven in two ways, through the trigger or by being taken in hand, and
  // both end in Extract.
  _listening.Add(oven.OnMealExitTrigger, &oven, &KitchenCookingPlace::Extract);
  // It is out as soon as he has hold of it: where he stands, the trigger still surrounds what he carries.
  _listening.Add(_world->player.OnOwnItemEvent, [this, &oven](const player::TemporaryOwningInfo& taken) {
    // He may pick up other things near the oven, so the item is compared with the meal's own node,
    // and only during the cooking stage.
    if (_state->IsCooking() && _meal && taken.Item.Get() == &_meal->GetNode()) oven.Extract(*_meal);
  });
  _listening.Add(_world->player.OnUnOwnItemEvent, [&oven](auto&) { oven.TakeBack(); });
  _listening.Add(oven.OnMealPlaced, [this](KitchenMealView&) {
    // Readiness counts from the moment the meal is placed, not from when it enters the trigger.
    _monitor.CookingStart();
    _cookingWorker.Start();
  });
  _listening.Add(oven.OnMealExtracted, [this](KitchenMealView&) {
    // The clock stops first, so that the last reading below is the final one. If the pizza is not
    // done enough yet, the job stays in the cooking stage.
    _monitor.CookingStop();
    _cookingWorker.Stop();
    WorkCooking();  // the gauge stops at what will count
    if (_monitor.IsCookingComplete()) _game->KitchenPacking();
  });
}

void Self::FollowPacking() {
  KitchenPackingPlace& table = *_bindings.packingPlace;
  _listening.Add(table.OnMealEnterTrigger, [this, &table](KitchenMealView& meal) {
    // A meal already packed can touch the trigger again; without this check it would get a second
    // box.
    if (_units.IsUsedMeal(meal)) return;
    _units.TryUnGrab(meal.GetNode());
    _monitor.PackingStart();
    table.Place(meal, _units.SpawnPackage());
  });
  _listening.Add(table.OnMealPlaced, [this](KitchenMealView& meal) {
    _units.UseMeal(meal);
    _game->KitchenDelivery();
  });

  KitchenDeliveryPlace& hatch = *_bindings.deliveryPlace;
  _listening.Add(hatch.OnPackageEnterTrigger, [this, &hatch](KitchenPackageView& package) {
    if (_units.IsUsedPackage(package)) return;
    _units.TryUnGrab(package.GetNode());
    _monitor.DeliveryStart();
    hatch.Place(package);
  });
  _listening.Add(hatch.OnPackagePlaced, [this](KitchenPackageView& package) {
    _units.UsePackage(package);
    // The bonus is worked out from the time left while the order is still the current one, and
    // goes along with its completion.
    _game->KitchenCompleteOrder(_monitor.CreateBonus(_state->RemainingTime(), _state->Order()->Time));
  });
}

// --- the workers ---

Routine Self::WorkWaiting() {
  // With the rewards still on the screen this pass ends without making an order.
  if (_world->rewards.IsRewardsScreenOpened()) co_return;
  // The delay is left out only for the first order of a job, and only where the world grants an
  // automatic one. Later orders wait.
  if (_isFirstOrderCreated || !_world->HasAutoOrder(kJob))
    co_yield engine::Wait::Seconds(_settings.OrderWaitingDelay());
  _game->KitchenEnterOrder(CreateOrder());
}

void Self::WorkOrder() {
  // The time left is worked out afresh from the start time, so uneven passes add no error: an
  // order of 90 seconds begun 20 seconds ago shows 70.
  _game->KitchenUpdateRemainingTime(_state->Order()->Time - (JobWorld::Now() - _state->OrderStartTime()));
  _game->KitchenUpdateCompletionPercent(_monitor.GetTotalProgress());
  _units.BringBackFallen();
}

void Self::WorkCooking() {
  _meal->ShowReadiness(_monitor.GetCookingReadiness());
  _game->KitchenUpdateCookingState(_monitor.GetCookingState());
}

void Self::WorkLeave() {
  // With a leave time of 10 seconds, 4 seconds outside leave 6 and show 0.4; at 10 seconds the
  // gauge is full and the job is quit.
  float left = _settings.leaveTime - (JobWorld::Now() - _state->LeaveStartTime());
  _game->KitchenUpdateLeavePercent(1 - engine::Clamp01(left / _settings.leaveTime));
  if (left <= 0) _game->KitchenQuit();
}

}  // namespace minigames
