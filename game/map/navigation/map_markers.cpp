#include "game/map/navigation/map_markers.h"

namespace map {

void MarkerIcon::SetShown(bool shown) const {
  if (!icon) return;
  icon->SetVisible(shown);
  icon->GetNode().SetActive(shown);
}

void MarkerIcon::Release() const {
  SetShown(false);
  if (pooled) pooled->Release();
}

void MissionTargetMarker::SetPosition(engine::Vec3 position) {
  if (_target.icon) _target.icon->GetNode().SetPosition(position);
}

void SearchingZone::SetPosition(engine::Vec3 position) {
  position.y = kHeight;
  _worldZone->GetTransform().SetPosition(position);
  if (_uiZone.icon) _uiZone.icon->GetNode().SetPosition(position);
}

void SearchingZone::Resize(float radius) {
  _worldZone->GetTransform().SetLocalScale({radius, radius, radius});
  if (_uiZone.icon) _uiZone.icon->SetSize(2 * radius);
}

void SearchingZone::Hide() {
  if (_worldZone) _worldZone->Hide();
  SetRadarState(false);
}

void SearchingZone::Show() {
  if (_worldZone) _worldZone->Show();
  SetRadarState(true);
}

void SearchingZone::Release() {
  if (_worldZone) _worldZone->Release();
  _uiZone.Release();
}

}  // namespace map
