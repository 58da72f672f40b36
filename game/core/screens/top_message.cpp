#include "game/core/screens/top_message.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/screen_shape.h"

namespace core {

bool TopMessage::IsShown(TopRank rank) {
  return std::ranges::any_of(
      _active, [rank](const TopMessage* each) { return each->_rank == rank && IsSeen(&each->GetNode()); });
}

bool KeepsMessagesLeft::TakeAllRoom() {
  return IsNarrowScreen() && std::ranges::any_of(_active, [](const KeepsMessagesLeft* each) {
           return each->_evenOverMap && IsSeen(&each->GetNode());
         });
}

bool TopMessage::IsFreeFor(TopRank rank) {
  if (rank < TopRank::Advert && KeepsMessagesLeft::TakeAllRoom()) return false;
  // Or a lesser one would flash up between two others. Who matters less waits a little longer, an advert as a mission.
  const int higher = int(TopRank::Answer) - int(rank) - (rank < TopRank::Advert ? 1 : 0);
  const float between = 0.1f + 0.1f * float(higher);  // s
  const float now = engine::TheClock().UnscaledTime();
  std::erase_if(_seenAt, [now](auto seen) { return seen.second > now; });  // of a game that has ended
  for (const TopMessage* other : _active) {
    if (IsSeen(&other->GetNode())) _seenAt[other->_rank] = now;
  }
  return std::ranges::none_of(_seenAt, [=](auto seen) {
    return seen.first > rank && seen.first != TopRank::Lasting && now - seen.second < between;
  });
}

namespace {

constexpr float kGap = 12;  // units

// Around all that it shows, in pixels.
engine::Rect WrittenOn(engine::Box& message) {
  engine::Rect all = message.ScreenRect();
  if (all.width > 0) return all;
  for (engine::Box* part : message.GetNode().GetBelow<engine::Box>()) {
    const engine::Rect area = part->ScreenRect();
    if (area.width <= 0) continue;
    const float right = std::max(all.Right(), area.Right()), top = std::max(all.Top(), area.Top());
    all.x = std::min(all.x, area.x), all.y = std::min(all.y, area.y);
    all.width = right - all.x, all.height = top - all.y;
  }
  return all;
}

}  // namespace

float BelowLasting::DistanceBelow() const {
  if (_top < ScreenPlan::kToasts.y) return 0;  // it stands above them all, and only steps aside
  const float scale = engine::Canvas::Scale(), advert = AdvertRoom::Pixels / scale;
  float wanted = 0;
  for (const TopMessage* other : TopMessage::_active) {
    const bool lasts = other->_rank == TopRank::Lasting || (_belowOrders && other->_rank == TopRank::Order) ||
                       _top > ScreenPlan::kToasts.y;
    if (!lasts || !IsSeen(&other->GetNode())) continue;
    const engine::Rect area = other->GetNode().Require<engine::Box>().ScreenRect();
    const float bottom = (engine::TheUi().ScreenSize().y - area.y) / scale;
    wanted = std::max(wanted, bottom + kGap - _top - advert);
  }
  return wanted;
}

float BelowLasting::DistanceAside() const {
  const float scale = engine::Canvas::Scale();
  const engine::Rect own = WrittenOn(GetNode().Require<engine::Box>());
  if (own.width <= 0) return 0;
  const float left = own.x / scale + _given.x, right = own.Right() / scale + _given.x;
  float wanted = 0;
  for (const KeepsMessagesLeft* other : KeepsMessagesLeft::_active) {
    if (!IsSeen(&other->GetNode())) continue;
    const engine::Rect area = other->GetNode().Require<engine::Box>().ScreenRect();
    if (area.Top() < own.y || area.y > own.Top() || area.Right() < own.x) continue;
    const float end = other->_evenOverMap ? kGap : ScreenPlan::kMargin + ScreenPlan::kRadarSize + kGap;
    wanted = std::max(wanted, std::min(right + kGap - area.x / scale, left - end));
  }
  return wanted;
}

void BelowLasting::OnUpdate() {
  const engine::Vec2 wanted(DistanceAside(), DistanceBelow());
  const engine::Vec2 more = wanted - std::exchange(_given, wanted);
  if (more == engine::Vec2()) return;
  auto& box = GetNode().Require<engine::Box>();
  box.SetPosition(box.Position() - more);
}

}  // namespace core
