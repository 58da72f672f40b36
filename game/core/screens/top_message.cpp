#include "game/core/screens/top_message.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/core/screens/keeps_markers_off.h"

namespace core {

bool TopMessage::IsFreeFor(TopRank rank) {
  // Or a lesser one would flash up between two others. Who matters less waits a little longer.
  const float between = 0.1f + 0.1f * float(int(TopRank::Answer) - int(rank));  // s
  const float now = engine::TheClock().UnscaledTime();
  for (const TopMessage* other : _active) {
    if (IsSeen(&other->GetNode())) _seenAt[other->_rank] = now;
  }
  return std::ranges::none_of(_seenAt, [=](auto seen) {
    return seen.first > rank && seen.first != TopRank::Lasting && seen.second <= now &&
           now - seen.second < between;
  });
}

void BelowLasting::OnUpdate() {
  constexpr float kGap = 12;  // units
  const float scale = engine::Canvas::Scale(), advert = AdvertRoom::Pixels / scale;
  float wanted = 0;
  for (const TopMessage* other : TopMessage::_active) {
    const bool lasts = other->_rank == TopRank::Lasting || (_belowOrders && other->_rank == TopRank::Order);
    if (!lasts || !IsSeen(&other->GetNode())) continue;
    const engine::Rect area = other->GetNode().Require<engine::Box>().ScreenRect();
    const float bottom = (engine::TheUi().ScreenSize().y - area.y) / scale;
    wanted = std::max(wanted, bottom + kGap - ScreenPlan::kToasts.y - advert);
  }
  const float more = wanted - std::exchange(_given, wanted);
  if (more == 0) return;
  auto& box = GetNode().Require<engine::Box>();
  box.SetPosition(box.Position() - engine::Vec2(0, more));
}

}  // namespace core
