#include "game/map/navigation/map_targets.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/map/guides/navigation_compass.h"

namespace map {

using engine::Node;

MapTargets::MapTargets(NavigationCompass* compass, Templates templates)
    : _templates(std::move(templates)), _compass(compass) {}

void MapTargets::Create(Node& target, const TargetOptions& options) {
  Release(target);
  if (_compass) _compass->CreatePosition(target, false, options.Radius);
  _markers[target] = options.MarkerType == MapMarkerType::None        ? std::make_unique<HiddenTarget>()
                     : options.MarkerType == MapMarkerType::Searching ? MakeSearchingZone(target, options)
                                                                      : MakeMarker(target, options);
}

MarkerIcon MapTargets::IconFor(const TargetOptions& options, const std::string& templateKey) {
  if (options.Icon) return {options.Icon, nullptr};
  scene::PooledItem<RadarTargetBehaviour>& pooled = _icons.Pool(templateKey);
  return {pooled.GetItem(), pooled};
}

std::unique_ptr<IMapTarget> MapTargets::MakeSearchingZone(const Node& target, const TargetOptions& options) {
  MarkerIcon icon = IconFor(options, _templates.searchingZoneUi);
  auto zone = std::make_unique<SearchingZone>(_zones.Pool(_templates.searchingZoneWorld), icon);
  engine::Vec3 center = target.Position();
  if (options.ErrorPercent > 0) {
    engine::Vec2 shift = engine::TheRandom().InsideCircle() * (options.Radius * options.ErrorPercent);
    center += {shift.x, 0, shift.y};
  }
  zone->SetPosition(center);
  zone->Resize(options.Radius);
  zone->Show();
  return zone;
}

std::unique_ptr<IMapTarget> MapTargets::MakeMarker(const Node& target, const TargetOptions& options) {
  auto marker = std::make_unique<MissionTargetMarker>(IconFor(options, _templates.missionTargetUi));
  marker->SetPosition(target.Position());
  marker->Show();
  return marker;
}

void MapTargets::Release() {
  while (!_markers.empty()) Release(_markers.begin()->first);
}

void MapTargets::Release(engine::Ref<Node> target) {
  auto marker = _markers.extract(target);
  if (!marker) return;
  if (_compass) _compass->RemovePosition(target);
  marker.mapped()->Release();
}

bool MapTargets::Hide(Node* target) {
  if (!_markers.contains(target)) return false;
  if (_compass) _compass->HidePosition(target);
  _markers[target]->Hide();
  return true;
}

bool MapTargets::Show(Node* target) {
  if (!_markers.contains(target)) return false;
  if (_compass) _compass->ShowPosition(target);
  _markers[target]->Show();
  return true;
}

}  // namespace map
