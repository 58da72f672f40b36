#pragma once
// How a job tells the player what to do next: a line in the display's goal widget, and the navigator's route.

#include "game/core/base/forward.h"
#include "game/minigames/orders/order.h"
#include "game/story/missions/i_target_item.h"

namespace map {
class NavigatorModule;
class RadarTargetBehaviour;
}  // namespace map

namespace minigames {

// A goal between orders.
class MiniGameStateTarget : public story::ITargetItem {
 public:
  MiniGameStateTarget(std::string id, core::WordIDs title) : _id(std::move(id)), _title(title) {}
  std::string GetId() const final { return _id; }
  std::string GetTitle() const final;
  core::WordIDs GetTitleWord() const final { return _title; }
  std::shared_ptr<ITargetItem> GetNextSubmission() const final { return nullptr; }
  bool IsFailed() const override { return false; }
  bool IsComplete() const override { return false; }
  bool IsSilent() const final { return false; }
  bool HasTimer() const override { return false; }

 private:
  std::string _id;
  core::WordIDs _title;
};

// A step of an order; it ends as the order does.
class MiniGameOrderTarget final : public MiniGameStateTarget {
 public:
  MiniGameOrderTarget(const OrderTerms& order, core::WordIDs hint)
      : MiniGameStateTarget(order.Id, hint), _order(order) {}
  const OrderTerms& GetOrder() const { return _order; }
  bool IsFailed() const override { return _order.Status == OrderStatus::Failed; }
  bool IsComplete() const override { return _order.Status == OrderStatus::Completed; }
  bool HasTimer() const override { return true; }

 private:
  const OrderTerms& _order;
};

class JobGuide {
 public:
  // `icon` stands on the map at an order's destination, which is reached within `radius` metres.
  JobGuide(state::EventMachine& events, map::NavigatorModule& navigator,
           map::RadarTargetBehaviour* icon = nullptr, float radius = 0);

  void Say(const char* id, core::WordIDs title) const;
  void Say(const OrderTerms& order, core::WordIDs hint) const;
  void ShowTime(const OrderTerms& order, float seconds) const;
  void LeadTo(const Order& order) const;
  void Suggest(const char* id, engine::Node& target) const;  // unless he is on a way of his own
  void StopLeading() const;
  void Leave() const;  // gives widget and navigator back

 private:
  state::EventMachine& _events;
  map::NavigatorModule& _navigator;
  engine::Ref<map::RadarTargetBehaviour> _icon;
  float _radius;
};

}  // namespace minigames
