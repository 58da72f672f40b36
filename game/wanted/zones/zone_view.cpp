#include "game/wanted/zones/zone_view.h"

#include "engine/audio/audio.h"
#include "engine/scene/node.h"

namespace wanted {

using engine::Vec3;

Vec3 ZoneArea::ClosestTo(Vec3 local) const {
  const Vec3 low = center - size / 2, high = center + size / 2;
  return {engine::Clamp(local.x, low.x, high.x), engine::Clamp(local.y, low.y, high.y),
          engine::Clamp(local.z, low.z, high.z)};
}

bool ZoneArea::Contains(Vec3 point) const {
  const Vec3 local = GetNode().ToLocal(point);
  return ClosestTo(local) == local;
}

float ZoneArea::GetFlatDistance(Vec3 point) const {
  Vec3 local = GetNode().ToLocal(point);
  local.y = center.y;
  const Vec3 closest = ClosestTo(local);
  // The way back into the world's space would not give exactly 0.
  return closest == local ? 0 : (GetNode().ToWorld(closest) - point).Flat().Length();
}

void ZoneView::UpdateFrame(Vec3 playerPosition) {
  const bool isInside = IsInside(playerPosition);
  if (std::exchange(_isPlayerInside, isInside) != isInside) isInside ? OnPlayerEntered() : OnPlayerExited();
}

bool ZoneView::IsInside(Vec3 point) const {
  return std::ranges::any_of(areas,
                             [&](const auto& area) { return area->IsActive() && area->Contains(point); });
}

float ZoneView::GetDistance(Vec3 point) const {
  float nearest = std::numeric_limits<float>::infinity();
  for (const auto& area : areas) nearest = std::min(nearest, area->GetFlatDistance(point));
  return nearest;
}

void ZoneView::SetAlarm(bool on) {
  for (const auto& alarm : alarms) {
    if (alarm && alarm->IsPlaying() != on) on ? alarm->Play() : alarm->Stop();
  }
  for (const auto& visual : alarmVisuals) {
    if (visual) visual->SetActive(on);
  }
}

// Without its areas nobody enters it, so its turrets rest. The guards still know how far it is.
void ZoneView::ShowOwned(bool isOwned) {
  for (const auto& area : areas) area->GetNode().SetActive(!isOwned);
  for (const auto& node : untilOwned) node->SetActive(!isOwned);
  for (const auto& node : onceOwned) node->SetActive(isOwned);
}

}  // namespace wanted
