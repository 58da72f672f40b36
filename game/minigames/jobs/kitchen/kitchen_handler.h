/*
 * Holds together the parts of the kitchen job for as long as the handler lives. It is built from
 * bindings and settings, then Init gives it the world and the player's things, and AddListeners
 * sets it going. From then on events and workers drive it through the private methods.
 */
#pragma once
// Runs the pizzeria's kitchen: makes the orders, counts their time, and moves the job on whenever a station has got
// what it waits for.

#include "game/core/time/worker.h"
#include "game/minigames/jobs/kitchen/kitchen_order_monitor.h"
#include "game/minigames/jobs/kitchen/kitchen_target_handler.h"
#include "game/minigames/jobs/kitchen/kitchen_units.h"

namespace weapons {
class ItemManager;
}

namespace minigames {

class KitchenEntryInteraction;

class KitchenHandler : public engine::Tracked {
 public:
  KitchenHandler(core::ICoroutineHandler& coroutines, const KitchenBindings& bindings,
                 const KitchenManagerData& data);
  void Init(const JobWorld& world, player::Grabber& grabber, weapons::ItemManager& hands,
            KitchenEntryInteraction& entry);
  void AddListeners();
  void RemoveListeners();

  const KitchenCookingInfo& GetCookingInfo() const { return _monitor.GetCookingInfo(); }

 private:
  void FollowJob();
  void KeepHandsFree();
  void FollowStages();
  void FollowTable();
  void FollowOven();
  void FollowPacking();

  KitchenOrderPtr CreateOrder();
  void ShowNextIngredient();
  engine::Routine WorkWaiting();
  void WorkOrder();
  void WorkCooking();
  void WorkLeave();

  // Bindings and settings stand first because members are initialised in this order, and the
  // monitor, the units and the workers are built from them.
  const KitchenBindings _bindings;
  const KitchenSettings& _settings;
  KitchenOrderMonitor _monitor;
  KitchenUnits _units;
  // Empty until Init, because the world is not known at construction.
  std::optional<JobWorld> _world;
  std::optional<KitchenTargetHandler> _targetHandler;
  engine::Ref<KitchenEntryInteraction> _entry;
  engine::Ref<weapons::ItemManager> _hands;
  // The pizza of the present order, replaced when a construction stage begins.
  engine::Ref<KitchenMealView> _meal;
  MiniGameMachine* _game = nullptr;
  KitchenState* _state = nullptr;
  // Set by CreateOrder and cleared when the job starts; WorkWaiting reads it to choose whether to
  // wait.
  bool _isFirstOrderCreated = false;
  core::Worker _waitingWorker, _orderWorker, _cookingWorker, _leaveWorker;
  core::Subscriptions _listening;
};

}  // namespace minigames
