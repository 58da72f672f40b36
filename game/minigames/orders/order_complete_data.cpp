/*
 * Condenses a finished order of one of the four jobs into one flat record of job, rewards and
 * bonus. Each overload picks the OrderTerms to read and hands them with its job to Create, which
 * starts from the bonus part and then copies the amounts. Nothing is worked out here, so SetBonus
 * must have run before.
 */
#include "game/minigames/orders/order_complete_data.h"

#include "game/minigames/orders/order.h"

namespace minigames {

namespace {

using Job = core::MiniGameType;

OrderCompleteData CreateFromBonus(const std::optional<core::OrderBonus>& bonus) {
  OrderCompleteData data;
  if (bonus) data.BonusTitle = bonus->GetTitle(), data.Stars = bonus->stars;
  return data;
}

OrderCompleteData Create(Job job, const OrderTerms& order) {
  OrderCompleteData data = CreateFromBonus(order.OrderBonus);
  data.MiniGameType = job;
  data.Price = order.Price, data.Bonus = order.Bonus;
  data.Gold = order.Gold, data.Token = order.Token;
  return data;
}

}  // namespace

OrderCompleteData OrderCompleteData::CreateFromOrder(const Order& order) { return Create(Job::Taxi, order); }

// Both drives share one price, so the delivery's terms stand for the pair; adding the picking
// order would count the money twice.
OrderCompleteData OrderCompleteData::CreateFromOrder(const AmbulanceOrder& order) {
  return Create(Job::Ambulance, *order.DeliveringOrder);
}

OrderCompleteData OrderCompleteData::CreateFromOrder(const HunterOrder& order) {
  return Create(Job::Hunter, *order.Order);
}

OrderCompleteData OrderCompleteData::CreateFromOrder(const KitchenOrder& order) {
  return Create(Job::Kitchen, order);
}

}  // namespace minigames
