#pragma once
// The figure that flies for the player, with its limbs and its camera. The template "player/ragdoll" builds it.

#include "engine/scene/component.h"
#include "game/npc/model/person.h"

namespace skins {
class SkinDresser;
}

namespace player {

class CharacterRagdollReviveTracker;
class PlayerRagdoll;
class RagdollCamera;

class PlayerModelView : public engine::Component {
 public:
  npc::Person Figure;
  engine::Ref<engine::SkinnedRenderer> HeadThings;
  engine::Ref<PlayerRagdoll> Ragdoll;
  engine::Ref<CharacterRagdollReviveTracker> ReviveTracker;
  engine::Ref<RagdollCamera> Camera;

  // It looks as that figure does from now on: they share their meshes.
  void Wear(const skins::SkinDresser& skin);
  // Head first along this heading, whatever way it lay when it was last seen.
  void StrikePose(const engine::Pose& hips);

  void OnCreated() override;
};

}  // namespace player
