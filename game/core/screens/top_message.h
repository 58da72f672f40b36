#pragma once
// The top centre of the screen shows one message at a time. This stands on whatever shows there. Who has something to
// say asks before he shows it and while he does, and steps aside for what matters more; it comes back afterwards.
//
//   pieces::Plate("Toast").Component<core::TopMessage>(core::TopRank::Gain)
//   if (!core::TopMessage::IsFreeFor(core::TopRank::Gain)) return Suspend();

#include <map>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/screens/screen_plan.h"

namespace core {

enum class TopRank {
  Quest,
  Gain,
  Mission,
  Advert,  // that comes in a moment
  Order,   // of a job; a countdown
  Answer,  // to what he has just pressed, or what he has opened there
  Lasting  // as long as something goes on: messages show below it
};

class TopMessage : public engine::Component {
 public:
  explicit TopMessage(TopRank rank) : _rank(rank) {}
  static bool IsFreeFor(TopRank rank);
  static bool IsShown(TopRank rank);

  void OnEnabled() override { _active.push_back(this); }
  void OnDisabled() override { std::erase(_active, this); }

 private:
  friend class BelowLasting;
  static inline std::vector<TopMessage*> _active;
  static inline std::map<TopRank, float> _seenAt;  // unscaled time
  const TopRank _rank;
};

// Put it on what stands at the right and is no message: those step to its left while it is shown, up to the map, or
// over it as well. Where a narrow screen has no room there either, those that can wait do.
class KeepsMessagesLeft : public engine::Component {
 public:
  explicit KeepsMessagesLeft(bool evenOverMap = false) : _evenOverMap(evenOverMap) {}
  void OnEnabled() override { _active.push_back(this); }
  void OnDisabled() override { std::erase(_active, this); }
  static bool TakeAllRoom();

 private:
  friend class BelowLasting;
  const bool _evenOverMap;
  static inline std::vector<KeepsMessagesLeft*> _active;
};

// Where messages stand: at ScreenPlan::kToasts, or below what lasts there. An answer can't wait, and stands below an
// order too. What has a place further down, whose `top` that is, makes room for every message that reaches it.
class BelowLasting : public engine::Component {
 public:
  explicit BelowLasting(bool belowOrders, float top = ScreenPlan::kToasts.y)
      : _belowOrders(belowOrders), _top(top) {}
  static engine::make::Element Place(engine::make::Element message, bool belowOrders = false) {
    return ScreenPlan::kToasts(std::move(message)).Component<BelowLasting>(belowOrders);
  }
  void OnEnabled() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  float DistanceBelow() const;
  float DistanceAside() const;
  const bool _belowOrders;
  const float _top;
  engine::Vec2 _given;  // units, to the left and down
};

}  // namespace core
