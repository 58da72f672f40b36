/*
 * Keeps a pooled marker for each tracked node and tells it in each late frame where its target
 * lies. Markers and screen records sit in two maps with the same keys, which are filled and
 * emptied together. Init must come before the first marker, as it gives the pool its parent.
 */
#include "game/map/guides/navigation_compass.h"

#include <algorithm>

#include "engine/render/cameras/camera.h"
#include "game/player/player_handler.h"

namespace map {

void NavigationCompass::Init(player::PlayerHandler& playerHandler) {
  _playerHandler = playerHandler;
  _camera = playerHandler.GetCurrentCamera();
  _positionsPool.SetDefaultParent(compassContainer.Get());
}

void NavigationCompass::AddListeners() {
  _playerHandler->OnCameraChangedEvent.Add(this, &NavigationCompass::OnCameraChanged);
  // Asked again, as the camera may have changed between Init and the start of listening.
  _camera = _playerHandler->GetCurrentCamera();
}

void NavigationCompass::RemoveListeners() {
  if (_playerHandler) _playerHandler->OnCameraChangedEvent.Remove(this, &NavigationCompass::OnCameraChanged);
}

void NavigationCompass::OnCameraChanged(engine::Camera* camera) { _camera = camera; }

CompassPosition* NavigationCompass::CreatePosition(Target target, bool autoHide, float radius) {
  if (_positions.contains(target) || GetNode().IsBeingDestroyed()) return nullptr;
  scene::PooledItem<CompassPosition>& item = _positionsPool.Pool(positionTemplate);
  CompassPosition& marker = item.GetItem();
  // Set at each creation, because an item from the pool may have served another target before.
  marker.SetHideCloseup(autoHide, positionAlphaHidingPercent);
  marker.SetSizeParams(positionMinSize, positionMinSizeDistance, positionMaxSizeDistance);
  marker.SetDistance(positionMinDistance, positionAlphaFalloffDistance);
  _intersections[target] = {.OffsetRadius = radius};
  _positions[target] = {item};
  // A marker made while another target has the focus must be hidden at once.
  ApplyVisibility();
  return &marker;
}

void NavigationCompass::SetHidden(Target target, bool hidden) {
  auto found = _positions.find(target);
  if (found == _positions.end()) return;
  found->second.isHidden = hidden;
  ApplyVisibility();
}

void NavigationCompass::RemovePosition(Target target) {
  auto gone = _positions.extract(target);
  if (!gone) return;
  if (gone.mapped().item) gone.mapped().item->Release();
  _intersections.erase(target);
}

void NavigationCompass::SetFocus(engine::Node* focus) {
  if (_focus == focus) return;
  // The new focus is in place before the old one's marker is given back.
  RemovePosition(std::exchange(_focus, focus));
  // Does nothing if the node is tracked already: its present marker then serves, and the call
  // below shows it.
  if (focus) CreatePosition(focus, false, 0);
  ApplyVisibility();
}

void NavigationCompass::ApplyVisibility() {
  for (auto& [target, marker] : _positions) {
    // A marker hidden by its own flag stays so even when its target has the focus.
    bool isHidden = marker.isHidden || (_focus && target != _focus);
    if (marker.item) isHidden ? marker.item->Hide() : marker.item->Show();
  }
}

void NavigationCompass::LateUpdateFrame() {
  if (!_camera || _positions.empty()) return;
  core::ScreenUtils::UpdateIntersections(_intersections, *_camera);
  // A copy of the keys, since RemovePosition erases from the map and would break a loop over it.
  std::vector<Target> targets;
  for (const auto& [target, marker] : _positions) targets.push_back(target);
  for (Target target : targets)
    if (!target) RemovePosition(target);
  std::erase_if(targets, [](Target target) { return !target; });
  // Nearest first: each marker takes its place in the room, and those that follow have to keep
  // clear of it.
  std::ranges::sort(targets, {}, [&](Target target) { return _intersections[target].TargetDistance; });
  MarkerRoom room;
  for (Target target : targets)
    _positions[target].item->GetItem().SetData(*_camera, _intersections[target], room);
}

}  // namespace map
