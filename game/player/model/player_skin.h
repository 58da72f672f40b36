#pragma once
// The player exists twice: as the arms that he sees, and as the figure that others see in vehicles and scenes.
// Both wear what his record says, and both are switched off until somebody shows them.

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace npc {
class Outfit;
class PersonAnimator;
}  // namespace npc
namespace scene {
class Face;
}
namespace skins {
class SkinConfiguration;
class SkinDresser;
}  // namespace skins
namespace state {
class PlayerLoader;
}

namespace player {

class RiggedActor;

class PlayerSkin : public engine::Tracked {
 public:
  engine::Event<> OnFpsArmsChangedEvent;
  engine::Task<> SyncTask = engine::Task<>::Done();  // done when he wears what the record says

  void Init(state::PlayerLoader& playerLoader, state::PlayerProvider& playerProvider);
  void AddListeners();
  void RemoveListeners();
  engine::Task<> SyncToConfiguration();

  // All null before Init.
  engine::Node* ThirdPersonTransform() const { return _thirdPerson.Get(); }  // between the feet
  RiggedActor* ThirdPersonRig() const { return _rig.Get(); }
  npc::PersonAnimator* ThirdPersonAnimator() const;
  skins::SkinConfiguration* Configuration() const { return _configuration.Get(); }
  skins::SkinDresser* Dresser() const { return _dresser.Get(); }  // knows the outfit and the meshes
  scene::Face* GetFace() const { return _face.Get(); }
  engine::Node* FPSLeftArmTransform() const { return _leftArm.Get(); }  // from the elbow along z
  engine::Node* FPSRightArmTransform() const { return _rightArm.Get(); }

 private:
  void Create();
  void Synchronize() { SyncTask = SyncToConfiguration(); }
  void DressArms();

  engine::Ref<state::PlayerLoader> _playerLoader;
  state::PlayerProvider* _playerProvider = nullptr;
  engine::Ref<engine::Node> _thirdPerson, _leftArm, _rightArm;
  engine::Ref<RiggedActor> _rig;
  engine::Ref<skins::SkinConfiguration> _configuration;
  engine::Ref<skins::SkinDresser> _dresser;
  engine::Ref<scene::Face> _face;
};

}  // namespace player
