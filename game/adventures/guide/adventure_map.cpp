#include "game/adventures/guide/adventure_map.h"

#include "engine/scene/node.h"
#include "game/adventures/adventure_handler.h"
#include "game/core/text/ln.h"
#include "game/core/text/localisation.h"
#include "game/map/targets/radar_target_registry.h"

ENGINE_ASSET(adventures::AdventureMapDescription);

namespace adventures {

using engine::Node;

namespace {

void SetShown(AdventureMapTarget& target, bool shown) {
  if (target.IsEnabled() != shown) target.SetVisible(shown);
}

}  // namespace

AdventureMapTarget& AdventureMapTarget::Create(Node& parent, const char* name,
                                               const map::RadarPlaceIconData& icon, bool visible) {
  AdventureMapTarget* made = nullptr;
  Node::Build(name, &parent, [&](Node& node) {
    made = &node.AddComponent<AdventureMapTarget>();
    made->SetIcon(&icon);
    made->SetVisible(visible);
  });
  return *made;
}

std::string AdventureMapDescription::GetDescription(const map::IRadarTarget* target) const {
  auto* own = dynamic_cast<const AdventureMapTarget*>(target);
  if (own && !own->Description.empty()) return own->Description;
  return core::Ln::Get(target && target->Icon() ? target->Icon()->Description : core::kEmptyWord);
}

void AdventureMap::Starting() {
  const BiomeSettings& settings = *_biome.Settings;
  Node& root = _biome.GetNode();
  if (settings.Map.guide) {
    _guide = AdventureMapTarget::Create(root, "MapGuide", *settings.Map.guide, true);
    if (const Node* point = _biome.GetPoint(settings.Guide.pointId))
      _guide->GetNode().SetPosition(point->Position());
    NameGuide();
    core::Localisation::Current().OnLanguageChanged.Add(this, &AdventureMap::NameGuide);
  }
  const Node* island = settings.Map.island ? _biome.GetPoint(settings.Map.islandPointId) : nullptr;
  if (island) {
    _island = AdventureMapTarget::Create(root, "MapIsland", *settings.Map.island, false);
    _island->GetNode().SetPosition(island->Position());
  }
  if (settings.Map.target)
    _target = AdventureMapTarget::Create(root, "MapTarget", *settings.Map.target, false);
  _handler.OnGoalChangedEvent.Add(this, &AdventureMap::OnGoalChanged);
}

// There is one on each island.
void AdventureMap::NameGuide() {
  const BiomeSettings& settings = *_biome.Settings;
  _guide->Description = core::Ln::Get(settings.Guide.name) + ", " + core::Ln::Get(settings.Title);
}

void AdventureMap::UpdateFrame() {
  bool isActive = _handler.Active() == &_biome;
  if (_island) SetShown(*_island, isActive);
  if (!_target) return;
  bool hasTarget = isActive && _handler.HasNavigationTarget();
  SetShown(*_target, hasTarget);
  auto& selection = map::RadarTargetRegistry::DefaultSelection;
  if (hasTarget) {
    _target->GetNode().SetPosition(_handler.NavigationPosition());
    selection = _target;
  } else if (selection == engine::Ref<map::IRadarTarget>(_target)) {
    selection.Clear();
  }
}

void AdventureMap::OnGoalChanged(const std::string& goal) {
  if (_target && _handler.Active() == &_biome) _target->Description = goal;
}

}  // namespace adventures
