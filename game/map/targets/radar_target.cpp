#include "game/map/targets/radar_target.h"

#include "engine/scene/node.h"
#include "game/core/text/ln.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target_registry.h"

namespace map {

engine::Vec3 RadarTargetBehaviour::Position() const { return GetNode().Position(); }
engine::Quat RadarTargetBehaviour::Rotation() const { return GetNode().Rotation(); }
float RadarTargetBehaviour::Size() const {
  if (_state.Size > 0) return _state.Size;
  return Icon() ? Icon()->Size : 0;
}

void RadarTargetBehaviour::OnEnabled() {
  if (Icon()) RadarTargetRegistry::Register(this);
}
void RadarTargetBehaviour::OnDisabled() { RadarTargetRegistry::Unregister(this); }

bool RadarPlace::IsInteractable() const { return _icon && _icon->IsInteractable; }
std::string RadarPlace::Title() const { return core::Ln::Get(_icon ? _icon->Title : core::kEmptyWord); }

RadarTargetEntity::RadarTargetEntity(const std::string& iconKey, bool interactable)
    : RadarTargetEntity(&RadarPlaceIconData::Get(iconKey), interactable) {}

void RadarTargetEntityExtensions::SetRadarVisible(const engine::Component& component, bool visible) {
  if (auto* entity = component.GetNode().GetComponent<RadarTargetEntity>()) entity->SetVisible(visible);
  if (auto* place = component.GetNode().GetComponent<RadarPlace>()) place->SetVisible(visible);
}

void RadarTargetEntityExtensions::SetRadarSize(const engine::Component& component, float size) {
  if (auto* entity = component.GetNode().GetComponent<RadarTargetEntity>()) entity->SetSize(size);
}

}  // namespace map
