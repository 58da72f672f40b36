#pragma once
// An invading giant as a template for units: a beast of npc::GiantLook with its gun or its tongue
// (content/rampage/invasions.json).

#include "engine/scene/component.h"
#include "game/npc/beasts/beast_template.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"

namespace engine {
class FeedbackPlayer;
}
namespace weapons {
class WeaponFollower;
}

namespace minigames {

class KaijuView : public engine::Component {
 public:
  engine::Ref<engine::FeedbackPlayer> music;  // while it lives
};

// The gun that it turns by itself.
class GrumloView : public engine::Component {
 public:
  engine::Ref<weapons::WeaponFollower> WeaponFollower;
  engine::Ref<vehicles::VehicleWeaponView> WeaponView;
};

class DeerView : public engine::Component {
 public:
  DeerView(engine::Node& root, engine::Node& tip, engine::Node& band);

  engine::Ref<engine::Node> Tongue;      // whoever casts moves it; it does not swing with the head
  engine::Ref<engine::Node> HitTrigger;  // what comes near it is hit
  void SendOut();
  void DrawBack();

  void OnLateUpdate() override;

 private:
  engine::Ref<engine::Node> _tip, _band;  // what is seen of it
  engine::Ref<engine::FeedbackPlayer> _leaves, _smacks;
  bool _isOut = false;
};

class KaijuTemplate : public npc::BeastTemplate {
 public:
  vehicles::VehicleWeaponSettings weapon;  // of one with a cannon

  void Fields(engine::Archive& a) override;

 protected:
  void AddBody(engine::Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const override;
};

}  // namespace minigames
