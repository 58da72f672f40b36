#pragma once
// The orders of the jobs. A job's state, its hints and its tasks share one order, and it is still written to after it
// has ended: hold it by its shared pointer.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"

namespace minigames {

struct HunterOrderTarget;
struct KitchenOrderDifficulty;
struct KitchenOrderRecipe;

ENGINE_ENUM(OrderStatus, None, Completed, Failed);
ENGINE_ENUM(OrderCancelReason, None, PlayerQuitVehicle, PlayerEnterHospital, PlayerEnterPrison, VehicleBroken,
            TimeOver);

// What the orders of all jobs have.
struct OrderTerms {
  OrderTerms(std::string id, int price) : Id(std::move(id)), Price(price) {}

  std::string Id;  // also that of its route and of its timer
  int Price;       // money
  int Gold = 0, Token = 0;
  int Bonus = 0;   // money, on top of the price
  float Time = 0;  // seconds that it may take
  std::optional<core::OrderBonus> OrderBonus;
  OrderCancelReason CancelReason = OrderCancelReason::None;
  OrderStatus Status = OrderStatus::None;

  void UpdateStatus(OrderStatus status) { Status = status; }
  void UpdateStatus(OrderStatus status, OrderCancelReason reason) { CancelReason = reason, Status = status; }
  void SetBonus(const core::OrderBonus& bonus);
};

struct OrderDestination {
  engine::Ref<engine::Node> Transform;
  const core::PlaceSettings* Place = nullptr;
};

// A drive to one place.
struct Order : OrderTerms {
  using OrderTerms::OrderTerms;
  OrderDestination Destination;
  const core::OrderDifficulty* Difficulty = nullptr;
  float Distance = 0;  // metres in a straight line, when it was made
};
using OrderPtr = std::shared_ptr<Order>;

// Two drives that share their price and their time.
struct AmbulanceOrder {
  std::string Title;
  OrderPtr PickingOrder, DeliveringOrder;
  OrderCancelReason CancelReason = OrderCancelReason::None;
};
using AmbulanceOrderPtr = std::shared_ptr<AmbulanceOrder>;

struct HunterOrder {
  std::string Title;
  OrderPtr Order;
  std::vector<const HunterOrderTarget*> Targets;
};
using HunterOrderPtr = std::shared_ptr<HunterOrder>;

struct KitchenOrder : OrderTerms {
  using OrderTerms::OrderTerms;
  const KitchenOrderRecipe* Recipe = nullptr;
  const KitchenOrderDifficulty* Difficulty = nullptr;
};
using KitchenOrderPtr = std::shared_ptr<KitchenOrder>;

}  // namespace minigames
