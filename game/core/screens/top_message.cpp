#include "game/core/screens/top_message.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/core/screens/keeps_markers_off.h"

namespace core {

bool TopMessage::IsFreeFor(TopRank rank) {
  return std::ranges::none_of(_active, [rank](const TopMessage* other) {
    return other->_rank > rank && other->_rank != TopRank::Lasting && IsSeen(&other->GetNode());
  });
}

void BelowLasting::OnUpdate() {
  constexpr float kGap = 12;  // units
  const float scale = engine::Canvas::Scale(), advert = AdvertRoom::Pixels / scale;
  float wanted = 0;
  for (const TopMessage* other : TopMessage::_active) {
    if (other->_rank != TopRank::Lasting || !IsSeen(&other->GetNode())) continue;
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
