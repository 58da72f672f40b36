#pragma once

#include "engine/scene/component.h"
#include "game/world/interactables/menu_entries.h"

namespace world {

// Takes the player to a mission's place, once for each destination. A StaticInteractionWidget beside it shows it.
class FastTravelInteraction : public engine::Component, public IStaticInteraction {
 public:
  void SetFastTravelDestination(engine::Vec3 position, const engine::Quat& rotation, std::string placement);
  void SetVisible(bool visible);  // nothing once it has been used
  bool IsVisible() const;

  std::string GetTitle() const override;
  std::string GetText() const override;
  void Interact() override;

  void OnCreated() override;

 private:
  bool IsDestination(engine::Vec3 position) const { return (position - _position).SqrLength() < 1e-10f; }

  engine::Vec3 _position;
  engine::Quat _rotation;
  std::string _placement;
};

}  // namespace world
